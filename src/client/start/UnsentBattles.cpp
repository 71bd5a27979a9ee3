/*
 * Hands the stored battles to Outbox for resending and turns each answer into a message box.
 * SendCR waits for the resend, while each answer gets a routine of its own. That routine waits for
 * the town, counts the meteors of an accepted battle and passes the result on to ShowResultCR.
 */
#include "client/start/UnsentBattles.h"

#include "client/town/TownClientManager.h"
#include "localisation/LocalizationText.h"
#include "net/Outbox.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatResults.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/ports/ClientPort.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingScreen.h"

namespace qorv {

static Routine WaitForTownCR() {
  co_await While([] {
    return !TownClientManager::PlayerLoaded || ClientPort::Get().ReconnectingPlayer() || !LoadingScreen::IsHidden();
  });
}

// Relies on the order of VerifyResult: values after Passed count as refused, and so does a missing
// result.
static bool IsCounted(const BattleResultData* a_result) {
  return a_result && a_result->m_verificationResult <= BattleRecord::VerifyResult::Passed;
}

Routine UnsentBattles::ShowResultCR(Ref<BattleResultData> a_result) {
  co_await Through(WaitForTownCR());
  const char* text = !IsCounted(a_result.Get()) ? "LateFightRefused"
                     : a_result->m_won          ? "LateFightWon"
                                                : "LateFightLost";
  QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Shared", text));
}

// Waits until the player's data is loaded, because the missions in it count the meteors.
static Routine CountAndShowResultCR(Ref<VTSRequest::Response> a_response) {
  co_await Through(WaitForTownCR());
  // A status code other than 0 gives a null result, which counts no meteors and shows the text for
  // a refused battle.
  const auto result = a_response->StatusCode == 0 ? a_response->Get<Ref<BattleResultPvE>>() : nullptr;
  if (IsCounted(result.Get()) && result->m_rewards) CombatResults::CountMeteors(*result->m_rewards);
  co_await Through(UnsentBattles::ShowResultCR(result));
}

Routine UnsentBattles::SendCR(std::string a_player) {
  const Outbox::OnAnswer tell = [](const Ref<VTSRequest::Response>& a_response) {
    // Runs on its own, because the town appears only after the start-up that awaits SendCR has
    // gone on to load the player.
    Runnable::Run(CountAndShowResultCR(a_response), "CountAndShowResultCR");
  };
  co_await Through(Outbox::ResendCR(std::move(a_player), tell));
}

}  // namespace qorv
