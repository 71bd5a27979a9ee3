// Tests TokenRequestPickerUI and DonationsReceivedNotificationUI.
#include <algorithm>

#include "engine/screen/Button.h"
#include "net/TimeUtility.h"
#include "simulation/guild/TokenRequest.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "tests/ui/guild/TestGuildScreens.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/guild/DonationsReceivedNotificationUI.h"
#include "ui/guild/TokenActionsUI.h"
#include "ui/guild/TokenRequestPickerUI.h"

namespace qorv {
namespace {

struct TokenScreensTest : TestGuildScreens {
  CitizenData& Unit(size_t a_index) { return *game.Player().Town->AllCitizens.at(a_index); }
};

}  // namespace

TEST_F(TokenScreensTest, ListsUnitsWithoutNeedForTokensLastAndDisabled) {
  Unit(0).ModifyTokenAmount(100000, nullptr, false);
  const TestScreen picker = game.Open("TokenRequestPickerUI");
  for (int i = 0; i < 20; ++i) game.Settle();
  std::vector<int32_t> units;
  for (const ArsenalTokenEntry* entry : picker.Find("Content/Units")->GetAllInChildren<ArsenalTokenEntry>()) {
    units.push_back(entry->GetUnitID());
  }
  EXPECT_EQ(units, (std::vector<int32_t>{Unit(1).TemplateID(), Unit(0).TemplateID()}));

  std::vector<int32_t> chosen;
  picker.Get<TokenRequestPickerUI>()->OnUnitTokenRequested.Add(
      nullptr, [&](ArsenalTokenEntry* a_entry) { chosen.push_back(a_entry->GetUnitID()); });
  int closed = 0;
  picker.Get<TokenRequestPickerUI>()->del_OnClosed = [&] { ++closed; };
  const auto tile = [&](size_t a_index) {
    TestScreen(picker.Find("Content/Units")->GetAllInChildren<ArsenalTokenEntry>().at(a_index)).Press("");
    game.Settle();
    return TestScreen(picker.Top()->GetInChildren<TokenActionsUI>());
  };
  EXPECT_FALSE(tile(1).Find("Buttons/Ask")->Get<Button>()->Interactive());
  SeenScreen::PressBack();
  game.Settle();
  picker.Get<TokenRequestPickerUI>()->RefreshCurrentUnit();  // as after the details of the unit were closed
  const TestScreen grey(picker.Find("Content/Units")->GetAllInChildren<ArsenalTokenEntry>().at(1));
  EXPECT_FALSE(grey.IsShown("View/Face"));  // the coloured background
  const TestScreen needed = tile(0);
  const std::string before = needed.Text("Progress/Bar/Amount");
  Unit(1).ModifyTokenAmount(1, nullptr, false);  // a guild member donates one meanwhile
  EXPECT_NE(needed.Text("Progress/Bar/Amount"), before);
  needed.Press("Buttons/Ask");
  game.Settle();
  EXPECT_EQ(chosen, std::vector<int32_t>{Unit(1).TemplateID()});
  EXPECT_EQ(closed, 1);
}

// The last level of a unit of the rarity STARTER requires 200 tokens, that of a rare unit 160.
TEST_F(TokenScreensTest, OffersTokensUntilLastLevelIsReachable) {
  Unit(0).SetLevel(6, game.Game());
  Unit(0).ModifyTokenAmount(170, nullptr, false);
  const TestScreen picker = game.Open("TokenRequestPickerUI");
  for (int i = 0; i < 20; ++i) game.Settle();
  const auto units = picker.Find("Content/Units")->GetAllInChildren<ArsenalTokenEntry>();
  const auto unit = std::ranges::find(units, Unit(0).TemplateID(), &ArsenalTokenEntry::GetUnitID);
  ASSERT_NE(unit, units.end());
  EXPECT_FALSE((*unit)->IsGray());
}

TEST_F(TokenScreensTest, SumsUpNewDonationsPerMember) {
  const DateTime last = TimeUtility::Server();
  const auto request = New<TokenRequest>();
  request->m_data = New<CitizenTokenRequestData>(Unit(0), 10, "me");
  const auto give = [&](const char* a_player, int32_t a_amount, int32_t a_seconds) {
    const auto gift = New<TokenDonation>();
    gift->m_playerID = a_player;
    gift->m_amount = a_amount;
    gift->m_donationTime = QorvTime(last + TimeSpan::FromSeconds(a_seconds));
    request->m_data->RecordDonation(gift);
  };
  give("X", 1, 0);
  give("Y", 2, 1);
  give("Z", 1, 2);
  give("Y", 3, 3);
  const TestScreen screen = game.Open("DonationsReceivedNotificationUI");
  const auto amounts = [&] {
    std::vector<std::string> texts;
    for (const DonationReceivedEntry* line : screen.Top()->GetAllInChildren<DonationReceivedEntry>()) {
      texts.push_back(TestScreen(line).Text("Given"));
    }
    return texts;
  };
  for (int i = 0; i < 2; ++i) {
    screen.Get<DonationsReceivedNotificationUI>()->Init(request, last);
    game.Settle();
    EXPECT_EQ(amounts(), (std::vector<std::string>{"x5", "x1"}));
  }
  EXPECT_EQ(screen.Text("State/Done/Caption"), "0/10");
}

}  // namespace qorv
