// The safe that SafeOpenUI opens: the models of its body, door and lock, which are loaded asynchronously, their light
// effect, and its sounds.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "ui/safes/SafeModelSettings.h"

namespace qorv {

class AnimationEventSoundBehavior;
class SafeVisual;

class OpenedSafe final : public Object {
  QORV_TYPE(OpenedSafe, Object)
 public:
  using Sound = std::string SafeModelSettings::OpenSafeSounds::*;
  struct Nodes {
    Ref<SceneObject> body, door, lock;
  };

  OpenedSafe();
  ~OpenedSafe() override;

  SafePrefabType Kind() const { return m_type; }
  const SafeModelSettings::SafeDisplayData* Display() const { return m_display; }  // null if the type has no models

  // Replaces the safe that was shown before. If a_type has no models, the old models remain visible.
  void Show(SafePrefabType a_type, const SafeModelSettings* a_models, Nodes a_nodes);
  void Remove();

  void Pulse() const;
  void Clear() const;
  void Play(Sound a_sound, AnimationEventSoundBehavior* a_player) const;

 private:
  void RemoveModels();
  void AddModel(int32_t a_tid);

  SafePrefabType m_type = SafePrefabType::NONE;
  const SafeModelSettings::SafeDisplayData* m_display = nullptr;
  Nodes m_nodes;
  std::vector<Ref<SafeVisual>> m_models;
};

}  // namespace qorv
