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

// Waits until the player's data is loaded, because the missions in it count the meteors.
static Routine ShowResultCR(Ref<VTSRequest::Response> a_response) {
  co_await While([] {
    return !TownClientManager::PlayerLoaded || ClientPort::Get().ReconnectingPlayer() || !LoadingScreen::IsHidden();
  });
  const auto result = a_response->StatusCode == 0 ? a_response->Get<Ref<BattleResultPvE>>() : nullptr;
  const bool isCounted = result && result->m_verificationResult <= BattleRecord::VerifyResult::Passed;
  if (isCounted && result->m_rewards) CombatResults::CountMeteors(*result->m_rewards);
  const char* text = !isCounted ? "LateFightRefused" : result->m_won ? "LateFightWon" : "LateFightLost";
  QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Shared", text));
}

Routine UnsentBattles::SendCR(std::string a_player) {
  const Outbox::OnAnswer tell = [](const Ref<VTSRequest::Response>& a_response) {
    Runnable::Run(ShowResultCR(a_response), "ShowResultCR");
  };
  co_await Through(Outbox::ResendCR(std::move(a_player), tell));
}

}  // namespace qorv
