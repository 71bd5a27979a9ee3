#include "ui/combat/UnitTypeDetails.h"

#include <algorithm>

#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalSetManager.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/crystals/CrystalSettings.h"

namespace qorv {

QORV_DESCRIBE(UnitTypeDetails) {
  QORV_FIELDS(m_unitName, m_unitDescription, m_levelBG, m_levelText, m_crystalSetContainerGO, m_crystalSet1ContainerGO,
              m_crystalSet2ContainerGO, m_crystalSetImages, m_crystalSetDescs);
  QORV_METHODS(Show, Hide);
}

UnitTypeDetails::UnitTypeDetails() = default;
UnitTypeDetails::~UnitTypeDetails() = default;

void UnitTypeDetails::SetupUnitVsTowersRecommendations(UnitTemplate* a_unit) {
  UIUtils::SetText(m_unitName, a_unit->DisplayName());
  UIUtils::SetText(m_unitDescription, a_unit->ShortBioText);
  if (m_levelBG) m_levelBG->SetColor(GameSettings::Tokens().GetRarityColorTint(a_unit->Rarity));
  const PlayerData* player = PlayerData::Current();
  const CitizenData* owned = player ? player->Town->GetCitizenDataByID(a_unit->UnitTemplateID) : nullptr;
  if (m_levelText && owned) m_levelText->SetText(std::to_string(owned->Level()));
}

void UnitTypeDetails::SetupTowerVsUnitsRecommendations(TowerDataTemplate* a_tower) {
  UIUtils::SetText(m_unitDescription, a_tower->Description);
}

namespace {

struct WornSet {
  int32_t index;
  int32_t pieces;
};

// Sorted by the first slot with a piece of the set.
std::vector<WornSet> SetsOf(const CitizenData& a_citizen) {
  std::vector<WornSet> sets;
  const CrystalSlotData* slots = a_citizen.CrystalSlotData.Get();
  for (int32_t slot = 0; slots && slot < slots->SlotCount(); ++slot) {
    const CrystalInstance* crystal = slots->GetCrystalInSlot(slot);
    if (!crystal) continue;
    const int32_t index = crystal->AttributeData->SetIndex;
    const auto known = std::ranges::find(sets, index, &WornSet::index);
    if (known == sets.end()) {
      sets.push_back({index, 1});
    } else {
      ++known->pieces;
    }
  }
  return sets;
}

}  // namespace

void UnitTypeDetails::SetCrystalSetDetails(CitizenData* a_citizen) {
  size_t row = 0;
  for (const WornSet& worn : SetsOf(*a_citizen)) {
    const CrystalSetTemplate* set = worn.pieces > 1 ? CrystalSetManager::Find(worn.index) : nullptr;
    if (!set || row == m_crystalSetImages.size()) continue;
    UIUtils::SetActive(m_crystalSetImages[row], true);
    UIUtils::SetActive(m_crystalSetDescs[row], true);
    m_crystalSetImages[row]->SetSprite(GameSettings::Crystals().GetIconForCrystalSetLight(worn.index));
    m_crystalSetDescs[row]->SetText(set->GetDisplayText(worn.pieces));
    ++row;
  }
  UIUtils::SetActive(m_crystalSetContainerGO, row > 0);
  UIUtils::SetActive(m_crystalSet1ContainerGO, row > 0);
  UIUtils::SetActive(m_crystalSet2ContainerGO, row > 1);
  for (; row < m_crystalSetImages.size(); ++row) {
    UIUtils::SetActive(m_crystalSetImages[row], false);
    UIUtils::SetActive(m_crystalSetDescs[row], false);
  }
}

}  // namespace qorv
