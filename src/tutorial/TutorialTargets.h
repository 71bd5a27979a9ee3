// Where the steps of tutorials find what they are about. None when it is not there, or not shown.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"

namespace qorv {

class ArsenalTokenEntry;
class ArsenalUI;
class BattleSquadEntry;
class BattleSquadPanel;
class Button;
class CombatManager;
class CrystalInstance;
class CrystalInventoryUI;
class OpenMeteorUI;
class PlayerInstance;
class RegionMap;
class SceneObject;
class TownInstance;
class TutorialMissionPanel;
class UnitInstance;

struct TutorialTargets {
  // A shown object of that name, or a copy of one. An empty name names nothing.
  static SceneObject* Find(const std::string& a_name);
  // The arsenal while it is open.
  static ArsenalUI* Arsenal();
  // Its crystals, also while it is about to open or close.
  static CrystalInventoryUI* Crystals();
  // The screen of opened meteors while it is open.
  static OpenMeteorUI* OpenMeteor();

  static PlayerInstance* Player();
  static TownInstance* Town();  // that is shown
  static CombatManager* Combat();
  static bool IsInCombat();

  // The first button on or below each object of these names. Empty names are passed over.
  static bool HaveButtons(const std::vector<std::string>& a_objectNames);
  static std::vector<Button*> FindButtons(const std::vector<std::string>& a_objectNames);
  // In the library of the open arsenal, found yet or not.
  static ArsenalTokenEntry* InLibrary(int32_t a_id, bool a_isTower);
  // Whether that is what the crystal changes first.
  static bool Changes(const CrystalInstance& a_crystal, Enums::CrystalModifierCategory a_category,
                      Enums::CrystalModifierType a_type);

  // The place for a crystal that a unit has in the inventory of the open arsenal; from 1 on.
  static SceneObject* CrystalSlot(int32_t a_unitID, int32_t a_slot);
  // Of a fight, and a unit in it.
  static BattleSquadPanel* ArmyBar();
  static BattleSquadEntry* InArmyBar(int32_t a_citizenID);
  // In the fight: the first attacker of that template, else the first defender.
  static UnitInstance* Fighter(int32_t a_unitID);
  // On the ground: the middle of the first place where units may be deployed from the start.
  static std::optional<Vector3> DeploymentZone();
  static RegionMap* OpenRegionMap();

  // What the player is to do; the top bar is drawn over it. None where the content has no such panel.
  static TutorialMissionPanel* MakeMissionPanel();
};

}  // namespace qorv
