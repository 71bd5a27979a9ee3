/*
 * Decides whether the rating prompt may appear and records its outcome in the local data.
 * ShouldShow reads that record, and FinishClose updates it whichever button closed the prompt.
 * Only confirming marks the rating as done.
 */
#include "ui/analytics/RateTheGame.h"

#include "client/start/QorvSimClient.h"
#include "foundation/types/Describe.h"
#include "net/TimeUtility.h"
#include "simulation/player/PlayerData.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/PlayerMapData.h"
#include "storage/LocalData.h"
#include "ui/base/UIRenderTextureCamera.h"

namespace qorv {

QORV_DESCRIBE_ENUM(RateTheGame::PromptLocation) {
  QORV_MEMBERS(RateTheGame::PromptLocation, None, PvPLevelUp, RareSafeAward);
}
QORV_DESCRIBE(RateTheGame) {
  type.Implements<MarketingManager::IRateAppUI>();
  QORV_METHODS(OnConfirmClicked, OnDeclineClicked);
}

RateTheGame::PromptLocation RateTheGame::CurrentPrompt = PromptLocation::None;

static LocalData* Kept() {
  return QorvSimClient::Get().LocalDataContainer.Get();
}

bool RateTheGame::ShouldShow() {
  constexpr int32_t c_fortress = 84;
  const LocalData* kept = Kept();
  const PlayerData* player = PlayerData::Current();
  const MapPOIData* fortress = player && player->MapData ? player->MapData->LookupPOIByID(c_fortress) : nullptr;
  // Missing local data, player, map or point of interest counts as a condition that is not met.
  if (!kept || kept->RateTheGameDone || !fortress || !fortress->RewardsExhausted()) return false;
  if (CurrentPrompt != PromptLocation::RareSafeAward) return false;
  if (!kept->RateTheGameLastShown) return true;
  // A prompt closed on Monday at 10:00 allows the next one from Wednesday at 10:00, by local time.
  return TimeUtility::Local() - kept->RateTheGameLastShown->AsDateTime() >= TimeSpan::FromHours(HoursBetweenPrompts);
}

void RateTheGame::Reset() {
  LocalData* kept = Kept();
  if (!kept) return;
  // Dated back by exactly the waiting time, so that the comparison with >= in ShouldShow passes at
  // once.
  kept->RateTheGameLastShown = QorvTime(TimeUtility::Local() - TimeSpan::FromHours(HoursBetweenPrompts));
  kept->RateTheGameShownCount = 0;
  kept->RateTheGameDone = false;
  kept->Save();
}

void RateTheGame::OnEnabled() {
  QorvBaseUI::OnEnabled();
  if (UIRenderTextureCamera* stage = UIRenderTextureCamera::Instance()) stage->ShowDidi(true, 0, false, false);
}

void RateTheGame::OnConfirmClicked() {
  if (IsClosing()) return;
  if (m_rateTheApp) m_rateTheApp();
  // Changed only in memory here; the Save in FinishClose writes it once the prompt has closed.
  if (LocalData* kept = Kept()) kept->RateTheGameDone = true;
  BackButtonClicked();
}

void RateTheGame::FinishClose() {
  if (LocalData* kept = Kept()) {
    kept->RateTheGameLastShown = QorvTime(TimeUtility::Local());
    ++kept->RateTheGameShownCount;
    kept->Save();
  }
  if (UIRenderTextureCamera::HasInstance()) UIRenderTextureCamera::Instance()->ShowDidi(false, 0, false, false);
  Destroy(&Owner());
}

}  // namespace qorv
