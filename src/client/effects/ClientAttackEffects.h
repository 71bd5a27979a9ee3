// Animator triggers of a unit's model. One entry for each target that the unit attacks at the same time, and additional
// triggers for its death.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace qorv {

class Animator;
class LogSubSystem;

class SerializedAnimationTriggerData : public Object {
  QORV_TYPE(SerializedAnimationTriggerData, Object)
 public:
  static constexpr int32_t INVALID_TRIGGER_ID = -1;

  int32_t AnimTriggerID();  // hash of the trigger's name
  bool HasValidAnimTrigger() { return AnimTriggerID() != INVALID_TRIGGER_ID; }

 private:
  std::string m_animTrigger;  // set by the .tree file

  int32_t m_animTriggerID = INVALID_TRIGGER_ID;
};

class ClientAttackEffects final : public Component {
  QORV_TYPE(ClientAttackEffects, Component)
 public:
  using SerializedAnimationTriggerData = qorv::SerializedAnimationTriggerData;
  class Data final : public SerializedAnimationTriggerData {
    QORV_TYPE(Data, SerializedAnimationTriggerData)
   public:
    // Returns the active child with the name m_fxNode, or a_object itself if there is none.
    SceneObject* GetFxNode(SceneObject& a_object) const;

   private:
    std::string m_fxNode;  // set by the .tree file
  };
  static LogSubSystem& SubSys;

  Data* GetAttackEffectData(int32_t a_index) const;  // null if there is no entry for that target
  void SetAdditionalDeathTriggers(Animator* a_animator) const;

 private:
  // Set by the .tree file.
  std::vector<Ref<Data>> m_attackEffectData;  // by index of the target
  std::vector<Ref<SerializedAnimationTriggerData>> m_additionalDeathTriggers;
};

}  // namespace qorv
