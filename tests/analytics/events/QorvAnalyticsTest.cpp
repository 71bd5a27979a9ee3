#include "analytics/events/QorvAnalytics.h"

#include <gmock/gmock.h>

#include <set>

#include "analytics/events/Analytics.h"
#include "analytics/events/BackupFile.h"
#include "analytics/events/Event.h"
#include "analytics/events/EventFormats.h"
#include "driver/TestClock.h"
#include "engine/content/Content.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/text/Decimal.h"
#include "simulation/economy/currency/PurchaseInfo.h"

namespace qorv {
namespace {

using DataType = EventFormats::DataType;

// Logs each event once. Returns the values that were sent for each.
std::map<std::string, std::string> LogEverything() {
  const GUID battle("00000000-0000-0000-0000-00000000000a");
  QorvAnalytics::SubmitUserFeedback("a", "b");
  QorvAnalytics::TutorialPhaseComplete(1, 2, 3);
  QorvAnalytics::TownLevelUp(1, 2, 3, 4, 5);
  QorvAnalytics::MoveMode(1, 2, 3);
  QorvAnalytics::PvPOffenseAggregate(battle, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, "m", 14, 15, 16, "q", 18);
  QorvAnalytics::PvEPvQQuestMatchAggregate(battle, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12);
  QorvAnalytics::TroopUsed(battle, 2, 3, 4, 5, 6, 7);
  QorvAnalytics::TowerUsed(battle, 2, 3, 4, 5);
  QorvAnalytics::TokenUpgradeReady(1, 2, 3);
  QorvAnalytics::TokenUpgradeComplete(1, 2, 3);
  QorvAnalytics::SafeSlotsFull(1, 2, 3);
  QorvAnalytics::SafeOpen(1, 2, 3);
  QorvAnalytics::SurvivalAward(1, 2, 3, 4, 5, 6, 7);
  QorvAnalytics::ArtifactAcquiredEvent(1);
  QorvAnalytics::ArtifactRemovedEvent(1, 2, 3);
  QorvAnalytics::ArtifactUpgrade(1, 2, 3, 4);
  QorvAnalytics::ArtifactSlot(1, 2, 3);
  QorvAnalytics::ArtifactInventoryFull(1);
  QorvAnalytics::IrradiationRemoval(1, 2, 3, 4, 5, 6, 7, 8);
  QorvAnalytics::ArtifactRotationChange(1, 2);
  QorvAnalytics::StoreProductState("a", "b", 3, "d");
  QorvAnalytics::SafeAcquired(1, "b");
  QorvAnalytics::SafesFullWarning(1);
  QorvAnalytics::StoreOpenedState("a", "b", "c", 4, 5, "f", "g");
  QorvAnalytics::TownXpGain(1, 2);
  QorvAnalytics::SessionEnd(1);
  QorvAnalytics::ArsenalSnapshot(1, 2, 3, 4, 5, 6, 7);
  QorvAnalytics::LogBatteryLevel("a");
  QorvAnalytics::CinematicEngagement("a", true, 3, 4);
  QorvAnalytics::EventCurrencyGained(1, 2, 3, 4);
  QorvAnalytics::MarketItemPurchased(1, 2);
  QorvAnalytics::ThermometerCollectReward(1, 2, 3, 4);
  QorvAnalytics::CloseFriendInvite("a", "b", true, true);
  QorvAnalytics::CloseFriendResponse("a", "b", true, true);
  QorvAnalytics::TownLoadFailure(1, "b");
  QorvAnalytics::ClientResync(1, "b");
  QorvAnalytics::GuildSafeAcquired(1, 2, 3);
  QorvAnalytics::ExternalMessage("a", "b");
  QorvAnalytics::TokensRequested(1);
  QorvAnalytics::TokensDonated(1, "b");
  QorvAnalytics::LeaveGuild("a", "b", 3);
  QorvAnalytics::JoinGuild("a");
  QorvAnalytics::AppLoadTime(1.5, 2.5, 3.5);
  QorvAnalytics::WorldMapExit("a");
  QorvAnalytics::UIClosed("a", 2);
  QorvAnalytics::FriendVisited("a");
  QorvAnalytics::PVPMessageUsed(1, true);
  QorvAnalytics::NewspaperUIClosed(true, "b");
  QorvAnalytics::EventThresholdReached(1, 2, 3);
  QorvAnalytics::EventUIClosed(1, "b", 3);
  QorvAnalytics::EventLeaderboardStatus("a", "b", 3, 4, 5);
  Analytics::Get().Shutdown();
  std::map<std::string, std::string> events;
  const std::vector<Platform::Event> kept = Platform::BackupFile::Load().value();
  for (const Platform::Event& event : kept) {
    std::string values;
    for (const JsonMember& value : event.m_jsonData.Members()) {
      values += (values.empty() ? "" : " ") + value.value.ToText();
    }
    events[event.m_formatType] = values;
  }
  return events;
}

TEST(QorvAnalytics, AllEventsMatchTheirFormats) {
  const TestClock clock;
  Content::SetFolder("content");
  const std::map<std::string, std::string> events = LogEverything();
  EXPECT_EQ(events.size(), 51U);
  // Events whose values have another order than the arguments, or include constants.
  const std::pair<const char*, const char*> cases[] = {
      {"STOREPRODUCTSTATE", R"("a" "b" "d" 3)"},
      {"TOWERUSED_V2", R"("00000000-0000-0000-0000-00000000000a" 2 3 4 0 0 0 5)"},
      {"PVEPVQQUESTMATCHAGGREGATE_V2", R"("00000000-0000-0000-0000-00000000000a" 2 3 4 0 0 0 5 6 7 8 9 10 11 12)"},
      {"EXTERNALMESSAGE", R"("a" "" "b")"},
      {"ARSENALSNAPSHOT", R"(1 2 3 5 6 7 "" 0 "" 4)"},
      {"APPLOADTIME", R"("1.50" "2.50" "3.50")"},
      {"CLOSEFRIENDINVITE", R"("a" "b" 1 1)"},
  };
  for (const auto& [type, values] : cases) EXPECT_EQ(events.at(type), values) << type;
}

TEST(EventFormats, ConvertValuesToFieldTypes) {
  const auto convert = [](const Value& a_value, DataType a_type) -> std::string {
    const std::optional<Json> json = EventFormats::Convert(a_value, a_type);
    return json ? json->ToText() : "refused";
  };
  const std::tuple<Value, DataType, const char*> cases[] = {
      {7, DataType::Text, R"("7")"},
      {nullptr, DataType::Text, "null"},
      {nullptr, DataType::Integer, "refused"},
      {-1, DataType::Unsigned, "refused"},
      {-1, DataType::BigUnsigned, "refused"},
      {3000000000U, DataType::Integer, "refused"},
      {uint64_t{18446744073709551615U}, DataType::BigUnsigned, "18446744073709551615"},
      {2.5F, DataType::Integer, "2"},
      {3.5F, DataType::Integer, "4"},
      {true, DataType::Integer, "1"},
      {"12", DataType::Integer, "12"},
      {"12 gold", DataType::Integer, "refused"},
      {0.1F, DataType::Float, "0.1"},
      {LedgerReason::Gift, DataType::Integer, "2"},
      {LedgerReason::Gift, DataType::Text, R"("Gift")"},
      {Decimal(-12), DataType::Integer, "-12"},
      {"2020-02-30T00:00:00", DataType::Date, "refused"},
      {"2020-02-03T04:05:06Z", DataType::Date, R"("2020-02-03T04:05:06Z")"},
  };
  for (const auto& [value, type, expected] : cases) {
    EXPECT_EQ(convert(value, type), expected) << value.ToText() << " " << int(type);
  }
  EXPECT_EQ(EventFormats::GetType("varchar(32)"), DataType::Text);
  EXPECT_THROW(EventFormats::GetType("VARCHAR()"), std::invalid_argument);
}

TEST(EventFormats, UseFirstDefinitionOfEvent) {
  const std::string folder = Folders::Files() + "/content";
  Files::MakeFolders(folder + "/resources");
  Files::Replace(folder + "/resources/First.xml",
                 "<Configurations><E event_type='A'><F name='x' data_type='INTEGER'/><F name='y'/></E>"
                 "<E event_type='B'><!-- nothing --></E><E event_type='C'/><E/></Configurations>");
  Files::Replace(folder + "/resources/Second.xml", "<Configurations><E event_type='A'/></Configurations>");
  Files::Replace(folder + "/resources/Other.xml", "<Events/>");
  Content::SetFolder(folder);
  EventFormats formats;
  formats.LoadAllFormats({"First.xml", "Second.xml", "Other.xml", "None.xml"});
  EXPECT_EQ(formats.Count(), 3U);
  EXPECT_TRUE(formats.VerifyEvent("A", {1}));
  EXPECT_FALSE(formats.VerifyEvent("A", {}));
  EXPECT_TRUE(formats["B"] && !formats["C"] && !formats["D"]);
  EXPECT_TRUE(formats.VerifyEvent("B", {}) && formats.VerifyEvent("C", {}));
  EXPECT_FALSE(formats.VerifyEvent("C", {1}) || formats.VerifyEvent("D", {}));
}

}  // namespace
}  // namespace qorv
