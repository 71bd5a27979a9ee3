#include "ui/combat/DefeatTipsView.h"

#include "client/input/InputManager.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "simulation/game/Current.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/combat/CombatHintsManager.h"
#include "ui/flow/FightSummary.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/options/OptionsView.h"

namespace qorv {

QORV_DESCRIBE(DefeatTipView) {
  QORV_FIELDS(m_image, m_descriptionText, m_button, m_buttonText);
  QORV_METHODS(OnButtonClicked);
}
QORV_DESCRIBE(DefeatTipsView) {
  type.Implements<IQorvUIFocus>();
  QORV_FIELDS(m_tip1, m_tip2, m_optionsUITID);
  QORV_METHODS(OnCloseButtonClicked);
  type.Method("Animator_ExitAnimationComplete", &Self::Animator_ExitAnimationComplete).With(New<AwaitedCall>());
}

DefeatTipView::DefeatTipView() = default;
DefeatTipView::~DefeatTipView() = default;
DefeatTipsView::DefeatTipsView() = default;
DefeatTipsView::~DefeatTipsView() = default;

void DefeatTipView::Init(Ref<CombatHintMessageTemplate> a_hint) {
  m_hintTemplate = std::move(a_hint);
  const bool hasButton = m_hintTemplate->m_buttonDestination != CombatHintMessageTemplate::ButtonDestination::None;
  UIUtils::SetActive(m_descriptionText, !hasButton);
  UIUtils::SetActive(m_button, hasButton);
  UIUtils::SetText(hasButton ? m_buttonText : m_descriptionText, m_hintTemplate->m_messageText);
  SpriteDisplayData::UpdateImage(m_image, m_hintTemplate->GetIcon());
}

void DefeatTipView::OnButtonClicked() {
  del_ButtonClicked.Raise(m_hintTemplate.Get());
}

void DefeatTipsView::OnCreated() {
  // Other screens may have opened below it and taken the focus.
  FightSummary::OnWonLostDisplaysClosed.AddWhileRunning(this, &DefeatTipsView::TakeFocus);
}
void DefeatTipsView::OnEnabled() {
  const PlayerInstance* player = Current::Player();
  const CombatHintsManager::Messages hints =
      player ? CombatHintsManager::Get().GetCombatHintMessageTemplates(player->Army()) : CombatHintsManager::Messages();
  if (hints.empty()) return Destroy(&Owner());
  TakeFocus();
  const Ref<DefeatTipView> views[] = {m_tip1, m_tip2};
  for (size_t i = 0; i < std::size(views); ++i) {
    UIUtils::SetActive(views[i], i < hints.size());
    if (!views[i] || i >= hints.size()) continue;
    views[i]->del_ButtonClicked.Clear();
    views[i]->del_ButtonClicked.Add(this, &DefeatTipsView::OnHintButtonClicked);
    views[i]->Init(hints[i]);
  }
}

void DefeatTipsView::OnDisabled() {
  ReleaseFocus();
}

void DefeatTipsView::TakeFocus() {
  if (InputManager* input = InputManager::Instance()) input->GiveFocus(this);
}
void DefeatTipsView::ReleaseFocus() {
  if (InputManager* input = InputManager::Instance()) input->UIClosed(this);
}

void DefeatTipsView::OnHintButtonClicked(CombatHintMessageTemplate* a_hint) {
  using enum CombatHintMessageTemplate::ButtonDestination;
  MainUICanvas* canvas = MainUICanvas::Instance();
  switch (a_hint->m_buttonDestination) {
    case Tips:
      if (OptionsView* options = canvas ? canvas->LoadAndInstantiateTID<OptionsView>(m_optionsUITID) : nullptr) {
        options->OpenTips();
      }
      break;
    case TroopArsenal:
      ArsenalUI::OpenArsenalUI(true);
      break;
    case ArtifactArsenal:
      if (InspectionScreens* inspection = Screens::Inspection()) inspection->LoadCrystalLibrary(nullptr);
      break;
    case None:
      return OnCloseButtonClicked();
  }
  ReleaseFocus();
  Destroy(&Owner());
}

void DefeatTipsView::CloseUI(bool /*a_force*/) {
  ReleaseFocus();
  if (Animator* animator = Get<Animator>()) {
    animator->Trigger("Exit");
  } else {
    Destroy(&Owner());
  }
}

void DefeatTipsView::Animator_ExitAnimationComplete() {
  Destroy(&Owner());
}

}  // namespace qorv
