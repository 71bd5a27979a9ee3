// The combat HUD of the content over a fight of its own, led through the coordinator as in the game. Ticks of the fight
// and frames of the screen are run by hand.
//
//   TestCombatHud test;
//   test.Scout(Location::LOCATIONTYPE::PVPTOWNS);
//   test.hud->ClickedOnAttackButton();
//   test.Ticks(60);
#pragma once

#include "simulation/combat/powers/CombatPowerManager.h"
#include "simulation/player/ExhaustionTemplateManager.h"
#include "support/TestScreens.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/TestFlow.h"

namespace qorv {

struct TestCombatHud : TestFlow {
  Ref<CombatPowerManager> powers = New<CombatPowerManager>();
  Ref<ExhaustionTemplateManager> kindsOfExhaustion = New<ExhaustionTemplateManager>();
  CombatHUDUI* hud;
  TestScreen seen;

  TestCombatHud();

  // Before the scouting: nobody of the player's army can fight, and each costs so much to wake up.
  void TireArmy(int32_t a_price);
  void Scout(Location::LOCATIONTYPE a_type);
  void Select(size_t a_unit) {
    hud->GetBattleSquadPanel()->SetSelected(hud->GetBattleSquadPanel()->Entries()[a_unit].Get());
  }
  // Of the screen alone.
  static void Frames(int a_count) { TestClock::Frames(a_count, 1.0f / 30); }
  // Of the fight, each with a frame of the screen; 30 are a second.
  void Ticks(int a_count);
  static TestScreen Box();  // the message box that is open
};

}  // namespace qorv
