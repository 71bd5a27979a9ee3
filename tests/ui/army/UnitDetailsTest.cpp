// Tests of UnitDetailsUI through touches: displayed values and levelling up.
#include <gmock/gmock.h>

#include "driver/game/TestFingers.h"
#include "driver/screens/ScreenChecks.h"
#include "engine/screen/Button.h"
#include "engine/screen/Display.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/TownActions.h"
#include "simulation/economy/currency/Ledger.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/economy/safes/PvpBandShopManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/buildings/BuildingInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/BuildingDataDefenseTower.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitInstance.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "store/shop/shelves/QorvTokenStoreItem.h"
#include "tests/support/TestScreens.h"
#include "ui/army/SpeechBubbleUI.h"
#include "ui/army/UnitDetailsShopUI.h"
#include "ui/army/UnitDetailsStatEntry.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/MainUICanvas.h"
#include "ui/shop/QorvShopUI.h"
#include "ui/shop/ShopItemEntry.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;

struct UnitDetailsTest : testing::Test {
  UnitDetailsTest() {
    ServerActionManager::Get().m_debugBlockBatchSend = true;
    currencies->StartExchange();
  }
  ~UnitDetailsTest() override { Ledger::Stop(); }

  PlayerInfoData& Info() { return *game.Player().Info; }
  int32_t Balance(Enums::RTYPE a_type) { return Info().GetResourceBalance(a_type); }
  void SetBalance(Enums::RTYPE a_type, int32_t a_amount) {
    Info().IncrementResource(a_type, a_amount - Balance(a_type));
  }
  // Each level costs 20 tokens and 400 gold, and gives 15 experience. Its health increases from 80 to 90.
  CitizenData& Brawler() {
    LevelInfoTemplate& levels = *LevelInfoManager::Get().FindCitizenLevelInfo(Enums::RARITY::STARTER);
    levels.m_rewardTokensToLevel.assign(60, 20);
    levels.m_currencyCostToLevel.assign(60, 400);
    levels.m_townExperienceReward.assign(60, 15);
    CitizenData& unit = *game.Player().Town->GetCitizenDataByID(1);
    unit.Template()->LevelData[3]->Health = 80;
    unit.Template()->LevelData[4]->Health = 90;
    unit.SetLevel(4, game.Game());
    unit.SetTokenCount(30);
    SetBalance(Enums::RTYPE::GOLD, 500);
    return unit;
  }
  void Show(CitizenData& a_unit) {
    details.DisplayCitizen(&a_unit, false);
    game.Settle();
  }
  template <class Action>
  static std::vector<Ref<Action>> Sent() {
    std::vector<Ref<Action>> found;
    for (const Ref<ServerAction>& action : ServerActionManager::Get().WaitingActions()) {
      if (Ref<Action> same = dynamic_cast<Action*>(action.Get())) found.push_back(same);
    }
    return found;
  }
  static std::vector<std::string> Booked() {
    std::vector<std::string> lines;
    for (const Ref<Ledger::Entry>& entry : Ledger::PendingEntries()) {
      lines.push_back(entry->currencyType + " " + std::to_string(entry->amount) + " " + Value(entry->reason).ToText());
    }
    return lines;
  }

  TestGame game{"Trained"};
  Ref<QorvCurrencyManager> currencies = New<QorvCurrencyManager>();
  TestScreen screen = game.Open("UnitDetailsUI");
  UnitDetailsUI& details = *screen.Get<UnitDetailsUI>();
};

TEST_F(UnitDetailsTest, LevelUpIsChargedAndSentToTheServer) {
  CitizenData& unit = Brawler();
  const int32_t experience = game.Player().Town->XP->Points();
  Show(unit);
  EXPECT_EQ(screen.Text("Header"), "Brawler");
  EXPECT_EQ(screen.Text("Level"), "4");
  EXPECT_EQ(screen.Text("Tokens"), "30 / 20");
  EXPECT_EQ(screen.Text("XP"), "+15");

  screen.Press("Upgrade/Button");
  EXPECT_EQ(screen.Find("Upgrade/Button")->Get<Button>()->Interactive(), false) << "a second tap does nothing";
  EXPECT_EQ(screen.Text("InspectionUpgradeUI/Tokens/Count"), "10 / 20");
  EXPECT_EQ(unit.Level(), 5);
  EXPECT_EQ(unit.RewardTokens(), 10);
  EXPECT_EQ(game.Player().Town->XP->Points(), experience + 15);
  EXPECT_EQ(Balance(Enums::RTYPE::GOLD), 100);
  const auto sent = Sent<UpgradeCitizenAction>();
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_EQ(sent[0]->m_citizenTemplateID, 1);
  EXPECT_EQ(sent[0]->m_primaryType, Enums::RTYPE::GOLD);
  EXPECT_EQ(sent[0]->m_primarySpent, 400);
  EXPECT_EQ(sent[0]->m_secondarySpent, 0);
  EXPECT_THAT(Booked(), ElementsAre("QV-QS-RESOURCE-1 -20 Consume", "QV-QS-BASIC-1 -400 Purchase"));

  game.Settle();
  EXPECT_EQ(screen.Text("Gain"), "12% stronger") << "12.5 goes to the even number";
  EXPECT_EQ(screen.Text("Old"), "4");
  EXPECT_EQ(screen.Text("New"), "5");
  game.PressBack();  // same effect as a tap
  game.Settle();
  EXPECT_FALSE(screen.IsShown("Gain"));
  EXPECT_EQ(screen.Text("Level"), "5");
  EXPECT_EQ(screen.Text("Tokens"), "10 / 20");
  EXPECT_FALSE(screen.Find("Upgrade/Button")->Get<Button>()->Interactive());
  game.PressBack();
  game.Settle();
  EXPECT_FALSE(screen.IsOpen());
}

// The button of the next level appears where the player has tapped to go on. On slow devices, he taps again.
TEST_F(UnitDetailsTest, RepeatedTapDoesNotBuyNextLevel) {
  CitizenData& unit = Brawler();
  unit.SetTokenCount(100);
  SetBalance(Enums::RTYPE::GOLD, 5000);
  Show(unit);
  const auto corners = screen.Find("Upgrade/Button")->Rect()->Corners();
  const Vector2 button = ((corners[0] + corners[2]) * 0.5f).XY();
  const auto tapAfter = [&](int a_seconds) {
    TestClock::Frames(30 * a_seconds, 1.0f / 30);
    TestFingers::TapPixel(button);
  };
  tapAfter(0);
  EXPECT_EQ(unit.Level(), 5);
  tapAfter(3);
  EXPECT_FALSE(screen.IsShown("Tap"));
  tapAfter(1);
  EXPECT_EQ(unit.Level(), 5);
  tapAfter(2);
  EXPECT_EQ(unit.Level(), 6);
}

TEST_F(UnitDetailsTest, PromisesExperienceBelowLastTownLevel) {
  CitizenData& unit = Brawler();
  for (const bool isLast : {false, true}) {
    game.Player().Town->XP = New<Experience>(Experience::MaxLevel() - (isLast ? 0 : 1));
    Show(unit);
    EXPECT_EQ(screen.IsShown("More/XP"), !isLast);
  }
  screen.Press("Upgrade/Button");
  TestClock::Frames(5, 0.1f);
  EXPECT_TRUE(screen.IsShown("InspectionUpgradeUI/Tokens/Count"));
  EXPECT_FALSE(screen.IsShown("InspectionUpgradeUI/XP/Number"));
}

TEST_F(UnitDetailsTest, PaysMissingGoldWithTPAfterConfirmation) {
  PayThroughManager::Find(Enums::RTYPE::GOLD)->m_costModifier = FixedValue(0.07f);
  CitizenData& unit = Brawler();
  SetBalance(Enums::RTYPE::GOLD, 300);
  SetBalance(Enums::RTYPE::TP, 50);
  Show(unit);
  const auto prompt = [&] { return TestScreen(game.Canvas().Owner().GetInChildren<RMTPurchasePrompt>()); };

  screen.Press("Upgrade/Button");
  game.Settle();
  ASSERT_TRUE(prompt().IsOpen());
  EXPECT_EQ(prompt().Text("Header"), "Not enough gold");
  EXPECT_EQ(prompt().Text("Missing1"), "100");
  EXPECT_FALSE(prompt().IsShown("Missing2"));
  EXPECT_EQ(prompt().Text("Go/Caption"), "7");
  prompt().Press("Cancel");
  game.Settle();
  EXPECT_EQ(unit.Level(), 4);
  EXPECT_EQ(Balance(Enums::RTYPE::GOLD), 300);
  EXPECT_THAT(Sent<UpgradeCitizenAction>(), IsEmpty());

  screen.Press("Upgrade/Button");
  game.Settle();
  prompt().Press("Go");
  EXPECT_EQ(unit.Level(), 5);
  EXPECT_EQ(Balance(Enums::RTYPE::GOLD), 0);
  EXPECT_EQ(Balance(Enums::RTYPE::TP), 43);
  const auto sent = Sent<UpgradeCitizenAction>();
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_EQ(sent[0]->m_primaryType, Enums::RTYPE::GOLD);
  EXPECT_EQ(sent[0]->m_primarySpent, 300);
  EXPECT_EQ(sent[0]->m_secondarySpent, 7);
}

TEST_F(UnitDetailsTest, ChargesNothingAtTheLastLevel) {
  CitizenData& unit = Brawler();
  unit.SetLevel(CitizenData::CITIZEN_MAX_LEVEL, game.Game());
  Show(unit);
  details.ClickedLevelupAccept();
  EXPECT_EQ(unit.RewardTokens(), 30);
  EXPECT_EQ(Balance(Enums::RTYPE::GOLD), 500);
  EXPECT_THAT(Sent<UpgradeCitizenAction>(), IsEmpty());
}

TEST_F(UnitDetailsTest, LevelsUpTowers) {
  TownData& town = *game.Player().Town;
  DefenseTowerUnitData& tower = *town.AllDefenseTowers.front();
  tower.UpgradeTokens = 100;
  SetBalance(Enums::RTYPE::GOLD, 5000);
  details.DisplayTower(&tower);
  game.Settle();
  screen.Press("Upgrade/Button");
  EXPECT_EQ(tower.Level, 2);
  const auto sent = Sent<UpgradeTowerAction>();
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_EQ(sent[0]->m_towerTemplateID, tower.TowerDataTemplateID);
  EXPECT_EQ(sent[0]->m_primarySpent, 5000 - Balance(Enums::RTYPE::GOLD));
}

TEST_F(UnitDetailsTest, ShowsLevelOneIfNotOwned) {
  Show(Brawler());
  details.DisplayCitizen(UnitManager::Get().FindUnit(2).Get(), false);
  game.Settle();
  EXPECT_EQ(screen.Text("Header"), "Caller");
  EXPECT_EQ(screen.Text("Level"), "1");
  EXPECT_EQ(screen.Text("Tokens"), "Not found yet");
  EXPECT_FALSE(screen.IsShown("Upgrade"));
  EXPECT_FALSE(screen.IsShown("Crystals"));
  // The power of this unit summons Sparks.
  screen.Press("TabA");
  EXPECT_EQ(screen.Text("Pane/Power/Title"), "Rain of Sparks");
  EXPECT_TRUE(screen.IsShown("StatBlockUI_PowerCooldown"));
  EXPECT_FALSE(screen.IsShown("StatBlockUI_Health"));
  screen.Press("TabB");
  EXPECT_EQ(screen.Text("Pane/Minion/Title"), "Spark");
  EXPECT_TRUE(screen.IsShown("StatBlockUI_MinionHealth"));
}

TEST_F(UnitDetailsTest, ShopCountsTokensOfPendingPurchases) {
  CitizenData& unit = Brawler();
  LevelInfoManager::Get().FindCitizenLevelInfo(Enums::RARITY::STARTER)->m_rewardTokensToLevel.assign(60, 10);
  unit.SetTokenCount(8);
  const TestScreen offer = game.Open("UnitDetailsShopUI");
  auto* shop = offer.Get<UnitDetailsShopUI>();
  const auto slot = New<TokenPurchaseData>();
  slot->TokenPurchaseCount = 1;
  slot->TokenResourceID = unit.Template()->TokenResourceID();
  PlayerData::Current()->PvP->m_tokenPurchaseInfo = {slot};
  const auto price = New<PvpBandShopSettings::TokenSlotProperties>();
  price->StartPrice = 80;
  price->ScalePrice = 20;
  price->TokenLimit = 9;
  PvpBandShopManager::Get().Manifest->PvpBandShopSettings->SlotProperties = {price};
  const Ref<Currency> gold(Exchange::GetCurrency(QorvCurrencyConverter::GOLD_BASIC_CURRENCY));
  const auto item = New<QorvTokenStoreItem>(0, gold, unit.Template(), DateTime());
  item->PendingPurchaseCount = 2;
  int bought = 0;
  shop->RefreshView(item, [&] { ++bought; });
  game.Settle();
  EXPECT_EQ(offer.Text("Tokens"), "10 / 10");
  EXPECT_TRUE(offer.IsShown("LevelReady"));
  EXPECT_EQ(offer.Text("Buy/Caption"), "120");
  offer.Press("Buy");
  EXPECT_EQ(bought, 1);

  SetBalance(Enums::RTYPE::GOLD, 100);
  offer.Press("Buy");
  EXPECT_EQ(bought, 1) << "there is not enough gold";

  slot->TokenResourceID = "next day's";
  offer.Press("TabA");
  ShopItemEntry::OnTokenPurchased.Raise();
  game.Settle();
  EXPECT_FALSE(offer.IsShown("Buy"));
  EXPECT_TRUE(offer.IsShown("Pane/Power/Title")) << "keeps the selected tab";

  item->m_atMax = true;
  ShopItemEntry::OnTokenPurchased.Raise();
  game.Settle();
  EXPECT_EQ(offer.Text("Tokens"), "Max");
  EXPECT_FALSE(offer.IsShown("Buy"));
  EXPECT_TRUE(offer.IsShown("MaxLevel"));
}

TEST_F(UnitDetailsTest, ShopSellsNoTokensBeyondPendingOnes) {
  CitizenData& unit = Brawler();
  const int32_t needed = LevelInfoManager::Get().GetCitizenTokenCostToMax(unit.Template()->Rarity, unit.Level());
  unit.SetTokenCount(needed - 2);
  const auto slot = New<TokenPurchaseData>();
  slot->TokenResourceID = unit.Template()->TokenResourceID();
  PlayerData::Current()->PvP->m_tokenPurchaseInfo = {slot};
  const Ref<Currency> gold(Exchange::GetCurrency(QorvCurrencyConverter::GOLD_BASIC_CURRENCY));
  const auto item = New<QorvTokenStoreItem>(0, gold, unit.Template(), DateTime());
  const TestScreen offer = game.Open("UnitDetailsShopUI");
  const auto isForSale = [&](int32_t a_pending) {
    item->PendingPurchaseCount = a_pending;
    offer.Get<UnitDetailsShopUI>()->RefreshView(item, nullptr);
    game.Settle();
    EXPECT_NE(offer.IsShown("Buy"), offer.IsShown("MaxLevel"));
    return offer.IsShown("Buy");
  };
  EXPECT_TRUE(isForSale(1));
  EXPECT_FALSE(isForSale(2));
  EXPECT_TRUE(isForSale(0)) << "after a failed purchase";
}

TEST_F(UnitDetailsTest, ShopDisplaysNewUnitAgainOnceItIsOwned) {
  const TestScreen offer = game.Open("UnitDetailsShopUI");
  const Ref<Currency> gold(Exchange::GetCurrency(QorvCurrencyConverter::GOLD_BASIC_CURRENCY));
  const Ref<UnitTemplate> caller = UnitManager::Get().FindUnit(2);
  offer.Get<UnitDetailsShopUI>()->RefreshView(New<QorvTokenStoreItem>(0, gold, caller.Get(), DateTime()), nullptr);
  game.Settle();
  offer.Press("TabA");
  ShopItemEntry::OnTokenPurchased.Raise();
  game.Settle();
  EXPECT_TRUE(offer.IsShown("Pane/Power/Title"));
  EXPECT_FALSE(offer.IsShown("XP"));
  game.Player().Town->CreateCitizen(2);
  ShopItemEntry::OnPurchaseComplete.Raise();
  game.Settle();
  EXPECT_TRUE(offer.IsShown("XP"));
}

TEST_F(UnitDetailsTest, ShowsTokensThatWereBoughtInTheShop) {
  CitizenData& unit = Brawler();
  Show(unit);
  unit.SetTokenCount(50);
  QorvShopUI::OnStoreClose.Raise();
  game.Settle();
  EXPECT_EQ(screen.Text("Tokens"), "50 / 20");
}

TEST_F(UnitDetailsTest, TappingAnIconOpensItsExplanation) {
  Show(Brawler());
  const auto bubble = [&] { return TestScreen(game.Canvas().Owner().GetInChildren<SpeechBubbleUI>()); };
  screen.Press("Faction");
  game.Settle();
  ASSERT_TRUE(bubble().IsOpen());
  EXPECT_EQ(bubble().Text("Text"), "This fighter belongs to the Military faction.");
  screen.Press("Energy");
  game.Settle();
  EXPECT_EQ(bubble().Text("Title"), "Energy");
  screen.Press("Energy");  // a second tap on the same element closes it
  game.Settle();
  EXPECT_FALSE(bubble().IsOpen());
  screen.Press("Energy");
  game.Settle();
  EXPECT_TRUE(bubble().IsOpen());
  Display::SetSize(640, 1136);  // moves the element
  game.Settle();
  EXPECT_FALSE(bubble().IsOpen());
}

TEST_F(UnitDetailsTest, CallsTheWindowClosedCallbackOnce) {
  int told = 0;
  details.del_windowClosed = [&] { ++told; };
  details.Hide();
  screen.Top()->SetActive(true);
  details.Hide();
  EXPECT_EQ(told, 1);
}

// The displayed value, without thousands separators.
int32_t Number(const TestScreen& a_screen, const std::string& a_row) {
  std::string text = a_screen.Text(a_row + "/Now");
  std::erase(text, ',');
  return text.empty() ? -1 : std::stoi(text);
}

TEST_F(UnitDetailsTest, ShowsTheCombatValuesOfEveryUnit) {
  for (const Ref<UnitTemplate>& unit : UnitManager::Get().Manifest->UnitTemplates) {
    if (!unit->IsCitizen) continue;
    CitizenData& owned = *game.Player().Town->CreateCitizen(unit->UnitTemplateID);
    for (int32_t level = 1; level <= unit->GetMaxLevel(); ++level) {
      owned.SetLevel(level, game.Game());
      details.DisplayCitizen(&owned, false);
      game.Settle();
      const auto fighter =
          New<UnitInstance>(game.Game(), unit->UnitTemplateID, UnitInstance::BattleSide::Attacker, level, false);
      const std::string who = unit->DebugName + " " + std::to_string(level);
      EXPECT_EQ(Number(screen, "StatBlockUI_Health"), fighter->MaxHP()) << who;
      const bool isAround = screen.IsShown("StatBlockUI_AOEDamage");
      EXPECT_EQ(Number(screen, isAround ? "StatBlockUI_AOEDamage" : "StatBlockUI_Damage"),
                unit->GetBaseAttackDamage(level))
          << who;
      EXPECT_THAT(FindLayoutFaults(*screen.Top()), IsEmpty()) << who;
    }
  }
}

TEST_F(UnitDetailsTest, ShowsTheCombatValuesOfEveryTower) {
  for (const Ref<TowerDataTemplate>& tower : BuildingManager::Get().GetTowers()) {
    const auto owned = New<DefenseTowerUnitData>(tower->TemplateID);
    for (owned->Level = 1; owned->Level <= tower->GetMaxLevel(); ++owned->Level) {
      details.DisplayTower(owned.Get());
      game.Settle();
      const auto record = New<BuildingDataDefenseTower>(tower, game.Player().Town.Get());
      record->TowerData = owned;
      const auto placed = New<BuildingInstance>(record, &game.Game(), owned->Level);
      const std::string who = tower->DebugName + " " + std::to_string(owned->Level);
      EXPECT_EQ(Number(screen, "StatBlockUI_Health"), placed->MaxHP()) << who;
      const bool isAround = screen.IsShown("StatBlockUI_AOEDamage");
      if (tower->GetDamageForLevel(owned->Level) > 0) {
        EXPECT_EQ(Number(screen, isAround ? "StatBlockUI_AOEDamage" : "StatBlockUI_Damage"),
                  tower->GetDamageForLevel(owned->Level))
            << who;
      }
      EXPECT_THAT(FindLayoutFaults(*screen.Top()), IsEmpty()) << who;
    }
  }
}

// The displayed values by row, including powers and minions. For the next level, only those that change.
std::map<std::string, std::string> Values(const TestScreen& a_screen, bool a_atNextLevel) {
  std::map<std::string, std::string> values;
  for (const auto* row : a_screen.Top()->GetAllInChildren<UnitDetailsStatEntry>(true)) {
    const SceneObject& object = row->Owner();
    if (a_atNextLevel && !row->hasUpgrade()) continue;
    const SceneObject* label =
        a_atNextLevel ? object.FindChild("Next")->FindChild("After") : object.FindChild("Now")->FindChild("Normal");
    values[object.Name() + " " + std::to_string(static_cast<int>(row->Source))] = label->Get<Label>()->Text();
  }
  return values;
}

TEST_F(UnitDetailsTest, PreviewMatchesTheValuesOfTheNextLevel) {
  for (const Ref<UnitTemplate>& unit : UnitManager::Get().Manifest->UnitTemplates) {
    if (!unit->IsCitizen) continue;
    CitizenData& owned = *game.Player().Town->CreateCitizen(unit->UnitTemplateID);
    std::map<std::string, std::string> promised;
    for (int32_t level = 1; level <= unit->GetMaxLevel(); ++level) {
      owned.SetLevel(level, game.Game());
      details.DisplayCitizen(&owned, false);
      game.Settle();
      if (level > 1) {
        EXPECT_THAT(Values(screen, false), IsSupersetOf(promised)) << unit->DebugName << " " << level;
      }
      promised = Values(screen, true);
    }
  }
  for (const Ref<TowerDataTemplate>& tower : BuildingManager::Get().GetTowers()) {
    const auto owned = New<DefenseTowerUnitData>(tower->TemplateID);
    std::map<std::string, std::string> promised;
    for (owned->Level = 1; owned->Level <= tower->GetMaxLevel(); ++owned->Level) {
      details.DisplayTower(owned.Get());
      game.Settle();
      if (owned->Level > 1) {
        EXPECT_THAT(Values(screen, false), IsSupersetOf(promised)) << tower->DebugName << " " << owned->Level;
      }
      promised = Values(screen, true);
    }
  }
}

}  // namespace
}  // namespace qorv
