// Finds the objects that steps of tutorials refer to. The functions return null if the object does not exist or is not
// shown.
#pragma once

#include <optional>
#include <string>

#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"

namespace qorv {

class ArsenalTokenEntry;
class ArsenalUI;
class BattleSquadEntry;
class BattleSquadPanel;
class CrystalInstance;
class CrystalInventoryEntry;
class CrystalInventoryUI;
class OpenMeteorUI;
class RegionMap;
class SceneObject;
class TutorialMissionPanel;
class UnitInstance;

struct TutorialTargets {
  // Finds a visible object by its name, or by the name of an instance ("Name(Clone)"). Returns null if the name is
  // empty.
  static SceneObject* Find(const std::string& a_name);
  // Returns the arsenal if it is open.
  static ArsenalUI* Arsenal();
  // Returns the crystal inventory of the arsenal, also while the arsenal is opening or closing.
  static CrystalInventoryUI* Crystals();
  // Returns the screen that shows the contents of opened meteors, if it is open.
  static OpenMeteorUI* OpenMeteor();

  static bool IsInCombat();

  // Returns the card of a unit or tower in the library of the open arsenal, also if the player does not own it yet.
  static ArsenalTokenEntry* InLibrary(int32_t a_id, bool a_isTower);
  // Returns the cell of the first matching crystal in the inventory, or null. Crystals that are scrolled out of view do
  // not count. A slot below 1 and Enums::RARITY::NONE match any crystal.
  static CrystalInventoryEntry* InInventory(int32_t a_slot, Enums::RARITY a_rarity,
                                            Enums::CrystalModifierCategory a_category,
                                            Enums::CrystalModifierType a_type);
  // Returns true if the primary modifier of the crystal has this category and type.
  static bool Changes(const CrystalInstance& a_crystal, Enums::CrystalModifierCategory a_category,
                      Enums::CrystalModifierType a_type);

  // Returns the first slot whose tower does not stand in the player's town, although the tower points are sufficient.
  // Returns -1 if there is none.
  static int32_t UnbuiltTowerSlot();

  // Returns a crystal slot of a unit in the inventory of the open arsenal. a_slot starts at 1.
  static SceneObject* CrystalSlot(int32_t a_unitID, int32_t a_slot);
  // The army bar in a fight, and the entry of a unit in it.
  static BattleSquadPanel* ArmyBar();
  static BattleSquadEntry* InArmyBar(int32_t a_citizenID);
  // Returns the first attacker with this template id or, if there is none, the first such defender.
  static UnitInstance* Fighter(int32_t a_unitID);
  // Returns the centre of the first initial deployment zone, on the ground.
  static std::optional<Vector3> DeploymentZone();
  static RegionMap* OpenRegionMap();

  // Creates the panel that shows the player's current task, behind the top bar. Returns null if the content has no such
  // panel.
  static TutorialMissionPanel* MakeMissionPanel();
};

}  // namespace qorv
