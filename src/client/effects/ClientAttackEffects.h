// On the model of a unit: which triggers of its animator it sets for each of the targets that it attacks at once, and
// which more when it dies.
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

  int32_t AnimTriggerID();  // the hash of the name
  bool HasValidAnimTrigger() { return AnimTriggerID() != INVALID_TRIGGER_ID; }

 private:
  std::string m_animTrigger;  // set in the content

  int32_t m_animTriggerID = INVALID_TRIGGER_ID;
};

class ClientAttackEffects final : public Component {
  QORV_TYPE(ClientAttackEffects, Component)
 public:
  using SerializedAnimationTriggerData = qorv::SerializedAnimationTriggerData;
  class Data final : public SerializedAnimationTriggerData {
    QORV_TYPE(Data, SerializedAnimationTriggerData)
   public:
    // The shown object of that name on the model; the model itself without one.
    SceneObject* GetFxNode(SceneObject& a_object) const;

   private:
    std::string m_fxNode;  // set in the content
  };
  static LogSubSystem& SubSys;

  Data* GetAttackEffectData(int32_t a_index) const;  // none for a target that has none
  void SetAdditionalDeathTriggers(Animator* a_animator) const;

 private:
  // Set in the content.
  std::vector<Ref<Data>> m_attackEffectData;  // by the target's index
  std::vector<Ref<SerializedAnimationTriggerData>> m_additionalDeathTriggers;
};

}  // namespace qorv
