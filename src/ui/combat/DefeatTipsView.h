// One or two hints after a defeat. The button of a hint can open the screen that it refers to.
#pragma once

#include <cstdint>

#include "client/input/IQorvUIFocus.h"
#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class Button;
class CombatHintMessageTemplate;
class Label;
class Picture;

class DefeatTipView final : public Component {
  QORV_TYPE(DefeatTipView, Component)
 public:
  DefeatTipView();
  ~DefeatTipView() override;

  Event<CombatHintMessageTemplate*> del_ButtonClicked;

  void Init(Ref<CombatHintMessageTemplate> a_hint);
  void OnButtonClicked();

 private:
  // Set by the .tree file.
  Ref<Picture> m_image;
  Ref<Label> m_descriptionText;
  Ref<Button> m_button;
  Ref<Label> m_buttonText;

  Ref<CombatHintMessageTemplate> m_hintTemplate;
};

class DefeatTipsView final : public Component, public IQorvUIFocus {
  QORV_TYPE(DefeatTipsView, Component)
 public:
  DefeatTipsView();
  ~DefeatTipsView() override;

  void CloseUI(bool a_force) override;
  void OnCloseButtonClicked() { CloseUI(false); }
  void OnHintButtonClicked(CombatHintMessageTemplate* a_hint);
  void Animator_ExitAnimationComplete();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void TakeFocus();
  void ReleaseFocus();

  // Set by the .tree file.
  Ref<DefeatTipView> m_tip1;
  Ref<DefeatTipView> m_tip2;
  int32_t m_optionsUITID = 0;
};

}  // namespace qorv
