// Tests requirements on the current screen and on the player's possessions and progress.
#include "tutorial/conditions/ScreenRequirements.h"

#include <gmock/gmock.h>

#include "analytics/notices/QorvPushNotificationManager.h"
#include "engine/screen/Button.h"
#include "engine/storage/Preferences.h"
#include "foundation/types/Types.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/economy/rules/EventParticipant.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "tests/tutorial/Authored.h"
#include "tests/ui/hud/TestHomeScreen.h"
#include "tutorial/conditions/ProgressRequirements.h"
#include "ui/base/MainUICanvas.h"
#include "ui/defense/DefenseRewardsUI.h"
#include "ui/friends/FriendsUI.h"
#include "ui/offers/DMOfferUISingle.h"
#include "ui/tutorial/TutorialDialogPopup.h"

namespace qorv {
namespace {

// Takes the JSON of one requirement, or of several with commas between them. The event stays
// empty, so requirements that read it cannot be tested this way.
bool HoldsOnScreen(const std::string& a_conditions) {
  const auto list = Authored<ServerShared::RequirementList>(R"({"m_requirements": [)" + a_conditions + "]}");
  const auto event = New<ServerShared::EventParticipant>();
  return list->TestRequirement(*event);
}
bool HoldsPlainOnScreen(const std::string& a_type) {
  return HoldsOnScreen(R"({"type": ")" + a_type + "\"}");
}

// Show leaves the part enabled, unlike its namesake in ClientRequirementsTest.cpp, so the part can
// run as soon as it is added.
struct ScreenRequirementsTest : TestHomeScreen {
  template <class Part>
  static SceneObject* Show(const char* a_name, SceneObject* a_parent) {
    SceneObject* screen = SceneObject::New(a_name, a_parent);
    screen->Add<Part>();
    return screen;
  }
};

}  // namespace

// Also evaluates all other client requirements without a game, to make sure that they do not crash.
TEST(ScreenRequirementsAlone, ReturnFalseWithoutGame) {
  // The requirements that hold even without a game. A new one that does so has to be added here,
  // or the test fails with its name.
  const std::set<std::string> yes = {"GameObjectActiveReq", "GooTransitionClosedReq", "NoTouchReq",
                                     "UnitManagementViewClosedReq"};
  int asked = 0;
  // Takes the classes from the type registry, so a new requirement is covered without a change
  // here.
  for (const TypeInfo* type : Types::Derived(ServerShared::Requirement::StaticType())) {
    const std::string& name = type->Name();
    // Skip the requirements of the simulation, which read the event.
    if (name.starts_with("Req") || !name.ends_with("Req")) continue;
    ++asked;
    EXPECT_EQ(HoldsPlainOnScreen(name), yes.contains(name)) << name;
  }
  // Without this, the test would pass without asking anything if the registry were empty or the
  // names changed.
  EXPECT_GT(asked, 50);
}

TEST_F(ScreenRequirementsTest, ReturnTrueWhileScreenIsShown) {
  SceneObject* canvas = &game.Canvas().Owner();
  // The dialog is placed below a separate object named Canvas, while the other three go on the
  // canvas of the game.
  const std::tuple<const char*, SceneObject*> cases[] = {
      {"DefenseRewardsOpenReq", Show<DefenseRewardsUI>("Crates", canvas)},
      {"FriendsPanelOpenReq", Show<FriendsUI>("Friends", canvas)},
      {"DMOfferPanelActiveReq", Show<DMOfferUISingle>("Offer", canvas)},
      {"DialogPanelOpenReq", Show<TutorialDialogPopup>("Bubble", SceneObject::New("Canvas"))},
  };
  for (const auto& [type, screen] : cases) {
    EXPECT_TRUE(HoldsPlainOnScreen(type)) << type;
    screen->SetActive(false);
    EXPECT_FALSE(HoldsPlainOnScreen(type)) << type;
  }
}

// The opened tree is found by the name Knob although that is not its exact name. As soon as an
// object has exactly this name, it is preferred, even if it has no button.
TEST_F(ScreenRequirementsTest, FindButtonsByNameOrInstanceName) {
  const TestScreen copy = game.OpenTree(R"({"name": "Knob", "rect": {}, "parts": [{"type": "Button"}]})");
  const std::string usable = R"({"type": "ButtonInteractableReq", "m_buttonName": "Knob"})";
  const std::string shown = R"({"type": "GameObjectActiveReq", "m_objectName": "Knob"})";
  EXPECT_TRUE(HoldsOnScreen(usable));
  SceneObject* exact = SceneObject::New("Knob");
  EXPECT_FALSE(HoldsOnScreen(usable)) << "the exact name wins, and that is no button";
  EXPECT_TRUE(HoldsOnScreen(shown));
  // Switches off the exact match and the button of the copy, so that no usable button is left
  // under either name. The copy itself is hidden after that, and then nothing named Knob is shown.
  // An empty path finds the top object of the screen.
  exact->SetActive(false);
  copy.Find("")->Get<Button>()->SetInteractive(false);
  EXPECT_FALSE(HoldsOnScreen(usable));
  copy.Find("")->SetActive(false);
  EXPECT_FALSE(HoldsOnScreen(shown));
}

TEST_F(ScreenRequirementsTest, MatchEquippedCrystalsBySlotAndLevel) {
  const Ref<CitizenData> unit = game.Game().PlayerTown->Data->AllCitizens.front();
  const auto has = [&](int32_t a_unit, int32_t a_level, int32_t a_slot) {
    return HoldsOnScreen(fmt::format(
        R"({{"type": "UnitHasCrystalReq", "m_unitID": {}, "m_minLevel": {}, "m_slot": {}}})", a_unit, a_level, a_slot));
  };
  const int32_t id = unit->TemplateID();
  // Without a crystal even the loosest question fails: unit 0, level 0 and slot -1 set no limits.
  EXPECT_FALSE(has(0, 0, -1));
  const auto crystal = New<CrystalInstance>();
  crystal->AttributeData = New<CrystalAttributeData>();
  crystal->AttributeData->Slot = 2;
  crystal->Level = 3;
  CrystalSlotData& slots = *unit->CrystalSlotData;
  // CrystalSlots gives read-only access, so the cast puts the crystal on without the rules of the
  // game. It lies at index 1 while its own Slot is 2, which lets the cases below tell the two
  // apart.
  const_cast<CrystalSlotData::Slots&>(slots.CrystalSlots())[1] = crystal;
  EXPECT_TRUE(HoldsPlainOnScreen("PlayerHasEquippedCrystalReq"));
  EXPECT_FALSE(HoldsPlainOnScreen("HasCrystalsReq")) << "that one is worn";
  // Unit 0 or -7 stands for any unit, and 9999 matches none. With unit 0 the slot is ignored, so 5
  // passes. For a given unit, slot -1 accepts any slot, while 2 matches and 1 does not: what
  // counts is the Slot of the crystal, not its index. Level 3 satisfies a minimum of 3 but not of
  // 4.
  const std::tuple<int32_t, int32_t, int32_t, bool> cases[] = {
      {0, 3, 5, true},   {0, 4, -1, false}, {id, 3, -1, true}, {id, 3, 2, true},
      {id, 3, 1, false}, {id, 4, 2, false}, {-7, 0, -1, true}, {9999, 0, -1, false}};
  for (const auto& [unitID, level, slot, isSo] : cases) {
    EXPECT_EQ(has(unitID, level, slot), isSo) << unitID << " " << level << " " << slot;
  }
}

TEST_F(ScreenRequirementsTest, RememberDeclinedPushNotifications) {
  QorvPushNotificationManager::Instance();
  EXPECT_FALSE(HoldsPlainOnScreen("PNRegistrationHandledReq"));
  // The stored value is 0 and the requirement still holds afterwards, so what counts is that the
  // entry exists, not what it contains.
  Preferences::Set(QorvPushNotificationManager::PN_DECLINED_PLAYER_PREFS, 0);
  EXPECT_TRUE(HoldsPlainOnScreen("PNRegistrationHandledReq"));
}

// The event names no player, so the answers have to come from the local one, who meets level 1 but
// not level 2. The clone must have kept the level 2 of its source, or the first check would not be
// false for the right reason.
TEST_F(ScreenRequirementsTest, OlderRequirementsIgnoreTheEvent) {
  const auto level = Authored<ReqLocalPlayerLevel>(R"({"m_requiredLevel": 2})");
  const Ref<Requirement> copy = level->Clone();
  EventParticipant nobody;
  EXPECT_FALSE(copy->TestRequirement(nobody));
  EXPECT_TRUE(New<ReqLocalPlayerLevel>(1)->TestRequirement(nobody));
  EXPECT_FALSE(New<ReqLocalPOICompleted>(1)->TestRequirement(nobody));
}

}  // namespace qorv
