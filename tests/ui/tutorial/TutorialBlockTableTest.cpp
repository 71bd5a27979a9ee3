// Tests every action that disables something during a tutorial: it must have an effect, and CleanUp must restore the
// previous state. Each action runs twice, because actions from the content are reused.
#include <gtest/gtest.h>

#include "client/input/InputManager.h"
#include "engine/screen/Control.h"
#include "engine/screen/ScrollView.h"
#include "engine/screen/Visual.h"
#include "tests/support/Authored.h"
#include "tests/ui/combat/TestCombatHud.h"
#include "tests/ui/crystals/TestCrystalScreens.h"
#include "tests/ui/hud/TestHomeScreen.h"
#include "tutorial/StatefulActionList.h"
#include "ui/army/ArsenalTokenDragger.h"
#include "ui/army/ArsenalUI.h"
#include "ui/base/MainUICanvas.h"
#include "ui/flow/QorvUICentralizer.h"

namespace qorv {
namespace {

// Returns the states of everything that the player can operate.
std::vector<uint64_t> Switches() {
  std::vector<uint64_t> switches;
  for (const Component* component : MainUICanvas::Instance()->Owner().GetAllInChildren<Component>(true)) {
    uint64_t state = component->Enabled() + 2 * component->Owner().Active();
    if (const auto* control = dynamic_cast<const Control*>(component)) state += 4 * control->Interactive();
    if (const auto* visual = dynamic_cast<const Visual*>(component)) state += 8 * visual->TakesHits();
    if (const auto* list = dynamic_cast<const ScrollView*>(component))
      state += 4 * list->vertical + 8 * list->horizontal;
    switches.push_back(state << 32 | component->Id());
  }
  if (const InputManager* input = InputManager::Instance()) {
    switches.push_back(input->CanDragCamera() + 2 * input->CanSelectBuildings() + 4 * input->m_blockUnitDeployment);
  }
  switches.push_back(ArsenalTokenDragger::m_blockButtonReactivate);
  return switches;
}

void ExpectUndone(std::initializer_list<const char*> a_steps) {
  TestClock::Frames(1, 0.001f);  // lets components that were just added to an open screen start
  for (const char* step : a_steps) {
    SCOPED_TRACE(step);
    const auto list = Authored<StatefulActionList>(std::string(R"({"m_actions": [{"type": )") + step + "}]}");
    const std::vector<uint64_t> before = Switches();
    for (int round = 0; round < 2; ++round) {
      EXPECT_TRUE(list->CanStart());
      list->Start();
      TestClock::Frames(3, 0.001f);
      EXPECT_NE(Switches(), before);
      list->CleanUp();
      EXPECT_EQ(Switches(), before);
    }
  }
}
void ExpectWaits(std::initializer_list<const char*> a_steps) {
  for (const char* step : a_steps) {
    SCOPED_TRACE(step);
    EXPECT_FALSE(Authored<StatefulActionList>(std::string(R"({"m_actions": [{"type": )") + step + "}]}")->CanStart());
  }
}

using BlocksAtHome = TestHomeScreen;
using BlocksInTheArsenal = TestCrystalScreens;

}  // namespace

TEST_F(BlocksAtHome, RestoresPreviousState) {
  ExpectUndone({R"("BlockCameraDragAction")", R"("BlockBuildingInteractionAction")",
                R"("BlockDropUnitDeploymentAction")", R"("BlockUnitDraggerBtnInteractionAction")",
                R"("BlockLockSmithInteractionAction")", R"("BlockHUDClickBarrierAction")",
                R"("ButtonInteractableAction", "m_buttonNames": ["Missions", ""])",
                R"("DeactivateButtonAction", "m_buttonNames": ["Missions"])",
                R"("TurnOffUIElementAction", "m_objectToTurnOff": "Missions")"});
  ExpectWaits({R"("ButtonInteractableAction", "m_buttonNames": ["Nowhere"])",
               R"("DeactivateButtonAction", "m_buttonNames": ["Nowhere"])",
               R"("TurnOffUIElementAction", "m_objectToTurnOff": "Nowhere")", R"("BlockFadePanelClickAction")",
               R"("UMVClickBlockerAction")", R"("LockArmyElementsAction")", R"("BlockWorldMapInteraction")",
               R"("BlockBldgCardDragAction")", R"("CrystalInteractionAction")", R"("DisableCombatTimerAction")"});
}

TEST_F(BlocksInTheArsenal, RestoresPreviousState) {
  Wear(military, 2);
  Own(3);
  Own(4, {.rarity = RARITY::RARE});
  Open();
  ExpectUndone({R"("TurnOffCrystalDragAction")", R"("BlockCrystalInteractionAction")",
                R"("BlockCrystalSlotInteractionAction")",
                R"("BlockCrystalSlotInteractionAction", "m_exceptionUnitID": 1, "m_exceptionSlotID": 2)",
                R"("CrystalInteractionAction", "m_rarity": "RARE", "m_modCat": "Instance", "m_modType": "Health")",
                R"("UMVClickBlockerAction")"});
  ExpectWaits({R"("CrystalInteractionAction", "m_rarity": "EPIC", "m_modCat": "Instance", "m_modType": "Health")"});
  // An action whose list waits for another action and is cancelled.
  for (const std::string block : {"BlockCrystalInteractionAction", "BlockCrystalSlotInteractionAction"}) {
    const auto list = Authored<StatefulActionList>(R"({"m_actions": [{"type": ")" + block + R"("},
        {"type": "ButtonInteractableAction", "m_buttonNames": ["Nowhere"]}]})");
    const std::vector<uint64_t> before = Switches();
    EXPECT_FALSE(list->CanStart());
    EXPECT_NE(Switches(), before) << block;
    list->CleanUp();
    TestClock::Frames(10, 0.1f);
    EXPECT_EQ(Switches(), before) << block;
  }
  screen.Press("Tabs/Troops");
  game.Settle();
  ExpectUndone({R"("TurnOffDraggableUnitsAction")", R"("DisableScrollingAction", "m_panelType": "ArsenalUI")",
                R"("LockUnitViewsAction", "m_unitID": 1)",
                R"("LockUnitViewsAction", "m_unitID": 1, "m_unitType": "Tower")",
                R"("UnitViewIteractableAction", "m_unitIDs": [1, 3])",
                R"("TurnOffUnitManagementSlotAction", "m_slotNames": ["ArsenalSelectedUnitEntry"])",
                R"("TurnOffExtendedInputAction", "m_buttonNames": ["ArsenalTokenEntry"])"});
}

TEST(BlocksInAFight, KeepsSelectedUnitUsable) {
  TestCombatHud test;
  test.Scout(Location::LOCATIONTYPE::SUPPLYRUN);
  test.hud->ClickedOnAttackButton();
  test.Ticks(60);
  test.Select(0);
  ExpectUndone({R"("BlockDragAndDropAction")"});
  const auto lock = Authored<StatefulActionList>(
      R"({"m_actions": [
      {"type": "LockArmyElementsAction", "m_keepSelectedUnit": true, "m_disallowDeployment": true}]})");
  ASSERT_TRUE(lock->CanStart());
  lock->Start();
  EXPECT_EQ(test.hud->GetBattleSquadPanel()->SelectedIndex(), 0);
  test.hud->GetBattleSquadPanel()->ClearSelection();
  lock->CleanUp();
  EXPECT_EQ(test.hud->GetBattleSquadPanel()->SelectedIndex(), 0);
}

}  // namespace qorv
