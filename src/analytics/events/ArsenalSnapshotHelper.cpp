#include "analytics/events/ArsenalSnapshotHelper.h"

#include <fmt/format.h>

#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalScoreManager.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"

namespace qorv {

static const TownData* Town() {
  const PlayerData* player = PlayerData::Current();
  return player ? player->Town.Get() : nullptr;
}

std::string ArsenalSnapshotHelper::SerializeUnit(const CitizenData& a_citizen, int32_t a_efficiency) {
  std::string text =
      fmt::format("{}{}{}{}{}{}", a_citizen.TemplateID(), DELIM, a_citizen.Level(), DELIM, a_efficiency, DELIM);
  for (int32_t slot = 0; slot < ARTIFACT_SLOTS; ++slot) {
    const CrystalInstance* crystal = a_citizen.GetCrystalInSlot(slot);
    text += std::to_string(crystal ? static_cast<int32_t>(crystal->AttributeData->Rarity) : NO_RARITY);
  }
  return text + SEPARATOR;
}

std::string ArsenalSnapshotHelper::SerializeArsenalUnits() {
  const TownData* town = Town();
  std::string text;
  if (!town) return text;
  const int32_t level = town->XP ? town->XP->Level() : 1;
  for (const Ref<CitizenData>& citizen : town->AllCitizens) {
    const float efficiency = CrystalScoreManager::Get().CalculateCrystalEfficiency(*citizen, level).ToFloat();
    text += SerializeUnit(*citizen, static_cast<int32_t>(efficiency * 100));
  }
  return text;
}

std::string ArsenalSnapshotHelper::SerializeArsenalTowers() {
  std::string text;
  if (!Town()) return text;
  for (const Ref<DefenseTowerUnitData>& tower : Town()->AllDefenseTowers) {
    text += fmt::format("{}{}{}{}", tower->TowerDataTemplateID, DELIM, tower->Level, SEPARATOR);
  }
  return text;
}

}  // namespace qorv
