// Commands for citizens, quests, towers, tokens and crystals.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class TownCommands final : public Object {
  QORV_TYPE(TownCommands, Object)
 public:
  static void ModifyLocalName(const std::string& a_name);  // until the player's data is loaded again
  static void ResetCitizens();
  static void AddCitizen(int32_t a_id) { AddCitizenRewardTokens(a_id, 1, true); }
  static void AddDefenseTower(int32_t a_id) { AddDefenseRewardTokens(a_id, 1); }
  // The citizen gets at most as many tokens as he can still use, plus the permitted overflow. If he already has more,
  // the surplus is removed.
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
  // SetMaxGoonLevel and SetMaxTowerLevel also add one token. -1: all citizens or towers, including those that the
  // player does not have yet.
  static void SetMaxGoonLevel(int32_t a_citizenTemplateID, bool a_disableDMOffers);
  static void SetMaxTowerLevel(int32_t a_towerId, bool a_disableDMOffers);
  static void SellAllCrystals();
};

}  // namespace qorv
