// Test environment with the CombatHUDUI of the content and a fight of its own. The screens are controlled by
// QorvUICentralizer, as in the game. Tests must run the ticks and frames themselves.
//
//   TestCombatHud test;
//   test.Scout(Location::LOCATIONTYPE::PVPTOWNS);
//   test.hud->ClickedOnAttackButton();
//   test.Ticks(60);
#pragma once

#include "simulation/combat/powers/CombatPowerManager.h"
#include "simulation/player/ExhaustionTemplateManager.h"
#include "tests/support/TestScreens.h"
#include "tests/ui/flow/TestFlow.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"

namespace qorv {

struct TestCombatHud : TestFlow {
  Ref<CombatPowerManager> powers = New<CombatPowerManager>();
  Ref<ExhaustionTemplateManager> kindsOfExhaustion = New<ExhaustionTemplateManager>();
  CombatHUDUI* hud;
  TestScreen seen;

  TestCombatHud();

  // Exhausts all units of the player's army. Cleansing costs a_price for each. Must be called before Scout().
  void TireArmy(int32_t a_price);
  void Scout(Location::LOCATIONTYPE a_type);
  void Select(size_t a_unit) {
    hud->GetBattleSquadPanel()->SetSelected(hud->GetBattleSquadPanel()->Entries()[a_unit].Get());
  }
  // Runs frames of the screen without ticks of the fight.
  static void Frames(int a_count) { TestClock::Frames(a_count, 1.0f / 30); }
  // Runs ticks of the fight, 30 per second, each with a frame of the screen.
  void Ticks(int a_count);
  static TestScreen Box();  // the open message box
};

}  // namespace qorv
