/*
 * Decides when the survey is due, opens it and handles the answer. CheckDisplaySurvey compares the
 * count kept in the player's info with the game settings, then creates the popup and passes the
 * stage to Init, which fills in the question and the reward. Submitting sends question and answer
 * to analytics, books the reward locally, reports it to the server and closes the survey.
 * Declining only closes it.
 */
#include "ui/analytics/ImprovementSurvey.h"

#include "analytics/events/QorvAnalytics.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/RewardActions.h"
#include "simulation/economy/currency/PurchaseInfo.h"
#include "simulation/economy/currency/ResourceCollection.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/world/PlayerMapData.h"
#include "ui/base/GameSettings.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/widgets/QorvInputField.h"

namespace qorv {

QORV_DESCRIBE(ImprovementSurvey) {
  QORV_FIELDS(m_submitButton, m_spinner, m_inputField, m_rewardGO, m_rewardCurrencyIcon, m_rewardCurrencyAmount,
              m_descriptionText, m_questionTextFirstTime, m_questionTextSecondTime);
  QORV_METHODS(OnInputUpdated, OnSubmitClicked, OnDeclineClicked);
}

ImprovementSurvey::ImprovementSurvey() = default;
ImprovementSurvey::~ImprovementSurvey() = default;

// Increases the count before opening the survey, so that each one opens only once, even if it fails.
void ImprovementSurvey::CheckDisplaySurvey() {
  const PlayerData* player = PlayerData::Current();
  const GameDataContainer& game = GameSettings::Game();
  if (!player || !player->MapData) return;
  const int32_t count = player->Info->SurveyMapsCompleted();
  const bool isFirst = count == 0;
  // A count of 0 selects the first survey, which needs a trigger map in the settings that the
  // player has completed. Any other count has to equal m_numMapsForSecondSurvey exactly: if that
  // is 5, neither 4 nor 6 opens the survey.
  const bool isDue = isFirst ? !game.m_firstSurveryTriggerPOIMap.empty() &&
                                   player->MapData->IsMapCompleted(game.m_firstSurveryTriggerPOIMap)
                             : count == game.m_numMapsForSecondSurvey;
  if (!isDue) return;
  player->Info->AddSurveyMapComplete();
  MainUICanvas* canvas = MainUICanvas::Instance();
  auto* survey = canvas ? canvas->LoadAndInstantiateTID<ImprovementSurvey>(game.m_surveryPopupTID) : nullptr;
  if (survey) survey->Init(isFirst);
}

void ImprovementSurvey::Init(bool a_firstTime) {
  // The chosen question stays in m_descriptionText, from where OnSubmitClicked reads it back to
  // send it along with the answer.
  UIUtils::SetText(m_descriptionText, (a_firstTime ? m_questionTextFirstTime : m_questionTextSecondTime).Get());
  SetRewardCurrency();
}

// Returns null both for a missing reward and for one of type NONE, so that display and booking
// treat the two alike. An amount of 0 is not filtered here; SetRewardCurrency hides such a reward
// itself.
static const ResourceData* Reward() {
  const ResourceData* reward = GameSettings::Game().m_surveyReward.Get();
  return reward && reward->ResourceType() != Enums::RTYPE::NONE ? reward : nullptr;
}

void ImprovementSurvey::SetRewardCurrency() {
  const ResourceData* reward = Reward();
  const bool isShown = reward && reward->Amount() != 0;
  UIUtils::SetActive(m_rewardGO, isShown);
  if (!isShown) return;
  SpriteDisplayData::UpdateImage(m_rewardCurrencyIcon,
                                 GameSettings::Resources().GetResourceIcon(reward->ResourceType(), true));
  UIUtils::SetMadlibArgs(m_rewardCurrencyAmount, "NUM", Value(reward->Amount()), true);
}

void ImprovementSurvey::OnEnabled() {
  QorvBaseUI::OnEnabled();
  UIUtils::SetActive(m_spinner, false);
  // The input is not examined here, so the button stays disabled until OnInputUpdated finds some
  // text.
  UIUtils::SetInteractive(m_submitButton, false);
}
void ImprovementSurvey::OnInputUpdated() {
  // Any character counts, even a single space. Deleting the whole text disables the button again.
  UIUtils::SetInteractive(m_submitButton, m_inputField && !m_inputField->Text().empty());
}

void ImprovementSurvey::OnSubmitClicked() {
  PlayerData* player = PlayerData::Current();
  // Ignores a click that arrives while the survey is already closing, since it would book the
  // reward a second time.
  if (IsClosing() || !player) return;
  UIUtils::SetInteractive(m_submitButton, false);
  UIUtils::SetInteractive(m_inputField, false);
  UIUtils::SetActive(m_spinner, true);
  QorvAnalytics::SubmitUserFeedback(m_descriptionText ? m_descriptionText->Text() : "",
                                    m_inputField ? m_inputField->Text() : "");
  if (const ResourceData* reward = Reward()) {
    const auto info = PurchaseInfo::Booked(LedgerReason::Reward);
    // The ledger entry has to carry the same amount as the increment below, so both read it from
    // the reward.
    info->quantity = reward->Amount();
    info->gameDetails = "Survey Reward";
    player->Info->IncrementResource(reward->ResourceType(), reward->Amount(), info.Get());
    // The shower is only for show, as the amount is already booked. It starts at the reward icon
    // and is left out if there is no icon, no HUD or nothing positive to display.
    if (m_rewardCurrencyIcon && reward->Amount() > 0 && WorldRegionTownNameHUDUI::HasInstance()) {
      WorldRegionTownNameHUDUI::Instance()->GenerateResourceShower(m_rewardCurrencyIcon->Owner().Position(),
                                                                   reward->ResourceType(), reward->Amount());
    }
  }
  UIUtils::SetActive(m_spinner, false);
  const auto action = New<GrantSurveyReward>();
  action->ResourceData = GameSettings::Game().m_surveyReward;
  ServerActionManager::SendAction(action);
  ServerActionManager::PushActionsToVTSImmediately();  // the survey does not appear again if the reward is lost
  BackButtonClicked();
}

void ImprovementSurvey::FinishClose() {
  Destroy(&Owner());
}

}  // namespace qorv
