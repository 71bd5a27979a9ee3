// The marker of a point on its map: what state the point is in, a blip over the next one of the story, and the
// unlocking that the player sees once.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class MapPOIData;

class MapMarker final : public Component {
  QORV_TYPE(MapMarker, Component)
 public:
  MapMarker();
  ~MapMarker() override;

  void ChangeState(Ref<MapPOIData> a_data, bool a_waitForUnlock);
  void ShowBlipEffect();
  void DestroyBlip();
  Routine FadeOutBlip(float a_seconds);
  Routine Unlock();
  bool Unlocking() const { return unlocking; }  // changes of state are ignored meanwhile
  SceneObject* CharNodeTrans() const { return ChatNode.Get(); }

  void OnEnabled() override;
  void OnDisabled() override { unlocking = false; }  // what was under way has ended

 private:
  Ref<Animator> FindAnimator() const;  // may be none
  void SetFlags(bool a_on, bool a_active);
  void ShowBlipWhenNext();

  // Set in the content.
  Ref<SceneObject> ChatNode;
  int32_t m_blipEffectTID = 0;
  Ref<SceneObject> m_fogEffect;

  Ref<SceneObject> m_blipEffect;
  Ref<MapPOIData> m_data;
  bool unlocking = false;
};

}  // namespace qorv
