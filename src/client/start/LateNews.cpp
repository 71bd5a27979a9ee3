#include "client/start/LateNews.h"

#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "net/Outbox.h"
#include "platform/tasks/Runnable.h"
#include "simulation/combat/CombatResults.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/economy/rewards/LootRewards.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/WorldMapManager.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/events/EventRewards.h"

namespace qorv {

static std::string PlaceOf(const Json& a_record) {
  const auto number = [&a_record](const char* a_name) { return a_record[a_name].AsInt().value_or(0); };
  const MapPOITemplate* point = WorldMapManager::Instance()->GetPOITemplate(number("m_poiTemplateID"));
  const QuestTemplate* quest = QuestManager::Instance()->GetQuestTemplate(number("m_questTemplateID"));
  if (!point && !quest) return "";
  return New<LocalizationText>(MapPOITemplate::MAP_POI_TABLE, point ? point->m_poiLocation : quest->POI)->Text();
}

// The server has opened them, and the player has what was in them.
static void ShowCrates(const LootTableRewards& a_rewards) {
  const auto loot = New<LootTableRewards>();
  Ref<SafeTemplate> kind;
  for (const Ref<LootTableReward>& reward : a_rewards.Rewards) {
    const auto crate = As<CrateReward>(reward);
    if (!crate || !crate->RolledRewards) continue;
    loot->MergeLootRewards(crate->RolledRewards.Get());
    kind = SafeManager::Find(crate->TemplateID());
  }
  if (kind) EventRewards::Show(loot, kind, Vector3(), nullptr);
}

// Another device has played on, mostly.
static Routine TellOfLossCR() {
  co_await While([] { return !LoadingScreen::IsHidden(); });
  QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Shared", "LateChangesRefused"));
}

static Routine TellOfFightCR(std::string a_record, Ref<VTSRequest::Response> a_response) {
  co_await While([] { return !LoadingScreen::IsHidden(); });
  const auto result = a_response->StatusCode == 0 ? a_response->Get<Ref<BattleResultPvE>>() : nullptr;
  const bool isCounted = result && result->m_verificationResult <= BattleRecord::VerifyResult::Passed;
  const auto rewards = isCounted ? result->m_rewards : nullptr;
  if (rewards) CombatResults::CountMeteors(*rewards);
  const Json record = Json::Parse(a_record);
  const auto arguments = New<MadlibBlock>();
  arguments->AddArg("PLACE", PlaceOf(record["Obj"]));
  const char* text = !isCounted ? "LateFightRefused" : result->m_won ? "LateFightWon" : "LateFightLost";
  const auto onOK = [rewards] {
    if (rewards) ShowCrates(*rewards);
  };
  QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Shared", text), onOK, arguments);
}

// It may be this call alone that the server has trouble with.
static Routine TryAgainCR() {
  constexpr float c_pause = 60;
  co_await RealSeconds(c_pause);
  ClientPort::Get().ReloadWhenIdle();
}

Routine LateNews::SendCR(std::string a_player) {
  const Outbox::OnAnswer tell = [](const Json& a_form, const Ref<VTSRequest::Response>& a_response) {
    if (a_form.Find("BattleData")) {
      Runnable::Run(TellOfFightCR(a_form["BattleData"].AsText().value_or(""), a_response), "TellOfFight");
    } else if (a_response->StatusCode != 0) {
      Runnable::Run(TellOfLossCR(), "TellOfLoss");
    }
  };
  co_await Through(Outbox::SendLeftCR(a_player, tell));
  constexpr const char* c_tryAgain = "SendLateNews";
  Runnable::Cancel(c_tryAgain);
  if (Outbox::HasLeft(a_player)) Runnable::Run(TryAgainCR(), c_tryAgain);
}

}  // namespace qorv
