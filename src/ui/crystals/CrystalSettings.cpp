/*
 * Looks up the sprites, meshes, materials, gradients, titles and colours that belong to a
 * crystal's slot, faction, set, modifier or rating. Most lookups turn a number that starts at 1
 * into a list index through At(), which clamps, while HasNumber() decides whether the number is
 * valid at all. One list can set the valid range for its sister lists, so those may be shorter and
 * then repeat their last entry. Modifier icons and mesh rows are found by linear search, where the
 * order of the rows matters.
 */
#include "ui/crystals/CrystalSettings.h"

#include <algorithm>

#include "engine/view/Material.h"
#include "engine/view/Sprite.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "ui/base/icons/MeshDisplayData.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(CrystalSettings::CrystalMeshData) {
  type.In<CrystalSettings>();
  QORV_FIELDS(m_faction, m_slot, m_crystalMeshTID);
}
QORV_DESCRIBE_STRUCT(CrystalSettings::CrystalModifierIconData) {
  type.In<CrystalSettings>();
  QORV_FIELDS(m_modifier, m_category, m_iconTID);
}
QORV_DESCRIBE(CrystalSettings) {
  QORV_FIELDS(m_iconCrystalBGs, m_iconCrystalsAlien, m_iconCrystalsMilitary, m_iconCrystalsMutant,
              m_iconCrystalsScrapper, m_iconCrystalsTech, m_iconCrystalsGeneric, m_iconCrystalSets,
              m_iconCrystalSetsLight, m_iconCrystalSetsActive, m_crystalMeshData, m_crystalFactionMaterials,
              m_crystalFXUpgradeDebrisGradients, m_crystalFXUpgradeGlowGradients, m_crystalModifierIcons,
              m_questionMarkIcon, m_efficiencyTitle0, m_efficiencyColor0, m_efficiencyTitle1, m_efficiencyColor1,
              m_efficiencyTitle2, m_efficiencyColor2, m_efficiencyTitle3, m_efficiencyColor3, m_efficiencyTitle4,
              m_efficiencyColor4, m_noOwnerBonusSetColor, m_inactiveBonusSetColor, m_activeBonusSetColor);
}

// The row stores only a template id, and the mesh is looked up on each call.
Ref<Mesh> CrystalSettings::CrystalMeshData::Mesh() const {
  return MeshDisplayData::GetMesh(m_crystalMeshTID);
}

// a_number starts at 1. Numbers past the end return the last entry.
template <class T>
static T At(const std::vector<T>& a_list, int32_t a_number) {
  // std::clamp() needs a low bound that is not above the high bound. An empty list would give the
  // bounds 1 and 0, so it has to leave first, with a default-constructed T.
  if (a_list.empty()) return T();
  // In a list of 5, number 7 is clamped to 5 and reads index 4, while number 0 is clamped to 1 and
  // reads index 0.
  return a_list[static_cast<size_t>(std::clamp(a_number, 1, static_cast<int32_t>(a_list.size())) - 1)];
}
// Separate from At(), because the length of one list may limit the valid numbers of another.
template <class T>
static bool HasNumber(const std::vector<T>& a_list, int32_t a_number) {
  // The size is cast to a signed type so that zero and negative numbers compare correctly.
  return a_number >= 1 && a_number <= static_cast<int32_t>(a_list.size());
}
template <class T>
static T ByFaction(const std::vector<T>& a_list, Enums::FACTION a_faction) {
  // The offset turns faction value -1 into number 1 (index 0) and value 0 into number 2 (index 1).
  // At() clamps the result, so a faction beyond the end of a list gets the last entry.
  return At(a_list, static_cast<int32_t>(a_faction) + 2);
}
static int32_t GetSetNum(int32_t a_setID) {
  // Set ids come in two ranges that share the same icons: 103 and 3 both give 3. An id of exactly
  // 100 gives 0, which HasNumber() rejects.
  return a_setID >= 100 ? a_setID - 100 : a_setID;
}

Ref<Sprite> CrystalSettings::GetIconForCrystal(int32_t a_slotNum, Enums::FACTION a_faction) const {
  // The generic list decides which slots exist for every faction. If it has 6 entries and another
  // faction's list has 4, slot 6 of that faction shows its entry 4, and slot 7 gives null.
  if (!HasNumber(m_iconCrystalsGeneric, a_slotNum)) return nullptr;
  switch (a_faction) {
    case Enums::FACTION::GENERIC:
      return At(m_iconCrystalsGeneric, a_slotNum);
    case Enums::FACTION::MILITARY:
      return At(m_iconCrystalsMilitary, a_slotNum);
    case Enums::FACTION::ALIEN:
      return At(m_iconCrystalsAlien, a_slotNum);
    case Enums::FACTION::SCRAPPER:
      return At(m_iconCrystalsScrapper, a_slotNum);
    case Enums::FACTION::TECH:
      return At(m_iconCrystalsTech, a_slotNum);
    case Enums::FACTION::MUTANT:
      return At(m_iconCrystalsMutant, a_slotNum);
  }
  // Reached only by a faction value that has no case above.
  return nullptr;
}
Ref<Sprite> CrystalSettings::GetIconForCrystalBG(int32_t a_slotNum) const {
  // At() alone would return the last background for a slot that is too high. The check makes it
  // null instead.
  return HasNumber(m_iconCrystalBGs, a_slotNum) ? At(m_iconCrystalBGs, a_slotNum) : nullptr;
}

Ref<Sprite> CrystalSettings::SetIcon(const std::vector<Ref<Sprite>>& a_icons, int32_t a_setID) const {
  const int32_t number = GetSetNum(a_setID);
  // The number is checked against m_iconCrystalSets, not against a_icons. A shorter light or
  // active list therefore repeats its last icon for the remaining valid sets.
  return HasNumber(m_iconCrystalSets, number) ? At(a_icons, number) : nullptr;
}
Ref<Sprite> CrystalSettings::GetIconForCrystalSet(int32_t a_setNum, bool /*a_activated*/) const {
  return SetIcon(m_iconCrystalSets, a_setNum);
}
Ref<Sprite> CrystalSettings::GetIconForCrystalSetLight(int32_t a_setNum) const {
  return SetIcon(m_iconCrystalSetsLight, a_setNum);
}
Ref<Sprite> CrystalSettings::GetIconForCrystalSetActive(int32_t a_setNum) const {
  return SetIcon(m_iconCrystalSetsActive, a_setNum);
}

// Prefers the icon for this category. If there is none, returns the first one for the modifier.
int32_t CrystalSettings::GetIconForCrystalModifier(Enums::CrystalModifierType a_mod,
                                                   Enums::CrystalModifierCategory a_cat) const {
  // 0 stands for "none found yet". A row of another category whose icon id is 0 does not block a
  // later one that has an icon.
  int32_t ofOtherCategory = 0;
  for (const CrystalModifierIconData& icon : m_crystalModifierIcons) {
    if (icon.m_modifier != a_mod) continue;
    // An exact match ends the search at once, even if a fallback was already noted.
    if (icon.m_category == a_cat) return icon.m_iconTID;
    if (ofOtherCategory == 0) ofOtherCategory = icon.m_iconTID;
  }
  return ofOtherCategory;
}
int32_t CrystalSettings::GetIconForCrystalModifier(const std::string& a_templateName) const {
  const Ref<CrystalPropertyModifierTemplate> modifier = CrystalAttributeManager::FindModifier(a_templateName);
  // A template name that is not found gives 0, the same result as a modifier without an icon.
  return modifier ? GetIconForCrystalModifier(modifier->ModifierType, modifier->Category) : 0;
}

// The returned pointer belongs to a member of this object, so the caller must not keep it longer
// than the settings. Ratings outside 0 to 4 give null.
LocalizationText* CrystalSettings::GetTextForEfficencyRating(int32_t a_bracket) const {
  switch (a_bracket) {
    case 0:
      return m_efficiencyTitle0.Get();
    case 1:
      return m_efficiencyTitle1.Get();
    case 2:
      return m_efficiencyTitle2.Get();
    case 3:
      return m_efficiencyTitle3.Get();
    case 4:
      return m_efficiencyTitle4.Get();
    default:
      return nullptr;
  }
}
Color32 CrystalSettings::GetColorForEfficencyRating(int32_t a_bracket) const {
  switch (a_bracket) {
    case 0:
      return m_efficiencyColor0;
    case 1:
      return m_efficiencyColor1;
    case 2:
      return m_efficiencyColor2;
    case 3:
      return m_efficiencyColor3;
    case 4:
      return m_efficiencyColor4;
    default:
      // Ratings outside 0 to 4 give a default-constructed colour, so the caller can't tell them
      // from a real rating by the result.
      return {};
  }
}

const CrystalSettings::CrystalMeshData* CrystalSettings::GetMeshDataForArtifact(int32_t a_slot,
                                                                                Enums::FACTION a_faction) const {
  // Slot and faction must both match. There is no fallback to another faction, and if two rows
  // match, the first one wins.
  const auto found = std::ranges::find_if(m_crystalMeshData, [&](const CrystalMeshData& a_mesh) {
    return a_mesh.m_slot == a_slot && a_mesh.m_faction == a_faction;
  });
  // Points into m_crystalMeshData, so the pointer is valid only while that vector is unchanged.
  return found == m_crystalMeshData.end() ? nullptr : &*found;
}
Ref<Material> CrystalSettings::GetFactionMaterialForCrystal(Enums::FACTION a_faction) const {
  return ByFaction(m_crystalFactionMaterials, a_faction);
}
Gradient CrystalSettings::GetCrystalUpgradeFXDebrisGradient(Enums::FACTION a_faction) const {
  return ByFaction(m_crystalFXUpgradeDebrisGradients, a_faction);
}
Gradient CrystalSettings::GetCrystalUpgradeFXGlowGradient(Enums::FACTION a_faction) const {
  return ByFaction(m_crystalFXUpgradeGlowGradients, a_faction);
}

// Static, because the default member initialisers of the titles call it while the object is still
// being built.
Ref<LocalizationText> CrystalSettings::EfficiencyTitle(const char* a_key) {
  return New<LocalizationText>("UnitManagement", a_key);
}

}  // namespace qorv
