// Shows the damage numbers above one unit or building. Moves them in different directions so that they do not overlap.
#pragma once

#include <vector>

#include "simulation/ports/EffectViewPort.h"

namespace qorv {

class FloatTextWorldPopup;
class SceneObject;

class CombatFloatTextHelper final : public FloatTextHelper {
 public:
  enum class FloatingTextDirection { Up, Left, Right };

  CombatFloatTextHelper();
  ~CombatFloatTextHelper() override;

  bool IsInitialized() const override;
  void Initialize(TargetableInstance& a_owner) override;
  void Reset() override;
  void CreateTextAtChatNode(const std::string& a_text, int32_t a_fullDamage) override;

 private:
  struct FloatingTextRecord {
    Ref<FloatTextWorldPopup> m_floatText;
    int32_t m_damage;
    FloatingTextDirection m_direction;
  };
  static constexpr float c_minimumDistance = 20;  // in canvas units

  FloatingTextDirection ChooseDirection();

  std::vector<FloatingTextRecord> m_activeFloatingText;
  TargetableInstance* m_instance = nullptr;  // the owner of this object
  Ref<SceneObject> m_chatNode;
  FloatingTextDirection m_lastSideDirection = FloatingTextDirection::Left;
};

}  // namespace qorv
