// Commands for who lives in the town and what defends it: citizens, quests, towers, tokens and crystals.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class TownCommands final : public Object {
  QORV_TYPE(TownCommands, Object)
 public:
  static void ModifyLocalName(const std::string& a_name);  // until the player is loaded anew
  static void ResetCitizens();
  static void AddCitizen(int32_t a_id) { AddCitizenRewardTokens(a_id, 1, true); }
  static void AddDefenseTower(int32_t a_id) { AddDefenseRewardTokens(a_id, 1); }
  // No more tokens than the citizen can still use, and what may lie over; who holds more loses them.
  static void AddCitizenRewardTokens(int32_t a_citizenID, int32_t a_amount, bool a_addToWorld);
  static void CompleteQuest(int32_t a_citizenID);
  static void ResetQuests(int32_t a_citizenID);
  static void RemoveCitizen(int32_t a_citizenID);
  static void AddDefenseRewardTokens(int32_t a_towerID, int32_t a_amount);
  static void RemoveDefenseTower(int32_t a_towerID);
  static void ListDefenseTowers();
  static void AddCrystal(int32_t a_id, int32_t a_count);
  static void AddFactionCrystals(int32_t a_id);
  static void AddAllCitizens(int32_t a_amount, bool a_disableDMOffers);
  static void SetUnitLevel(int32_t a_templateID, int32_t a_level);
  static void AddAllTowers(int32_t a_amount, bool a_disableDMOffers);
  // With one token more. -1: all, also those that the player does not have yet.
  static void SetMaxGoonLevel(int32_t a_citizenTemplateID, bool a_disableDMOffers);
  static void SetMaxTowerLevel(int32_t a_towerId, bool a_disableDMOffers);
  static void SellAllCrystals();
};

}  // namespace qorv
