// The marker of a point on the map of a region. Shows the state of the point, an effect on meteors and on the next
// point of the story, and an animation when the point is unlocked.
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
  bool Unlocking() const { return unlocking; }  // while true, ChangeState does nothing
  SceneObject* CharNodeTrans() const { return ChatNode.Get(); }

  void OnEnabled() override;
  void OnDisabled() override { unlocking = false; }  // disabling cancels the coroutine Unlock

 private:
  Ref<Animator> FindAnimator() const;  // may be null
  void SetFlags(bool a_on, bool a_active);
  void ShowBlipWhenNext();

  // Set by the .tree file.
  Ref<SceneObject> ChatNode;
  int32_t m_blipEffectTID = 0;
  Ref<SceneObject> m_fogEffect;

  Ref<SceneObject> m_blipEffect;
  Ref<MapPOIData> m_data;
  bool unlocking = false;
};

}  // namespace qorv
