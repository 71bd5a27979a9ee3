// The look of crystals: icons by slot, faction and set, 3D models, and the colours of ratings and set bonuses. Use
// GameSettings::Crystals().
#pragma once

#include <string>
#include <vector>

#include "engine/animation/Gradient.h"
#include "engine/content/TemplateObject.h"
#include "engine/view/Color32.h"
#include "foundation/types/Enums.h"

namespace qorv {

class LocalizationText;
class Material;
class Mesh;
class Sprite;

// Read through const getters, which return sprites directly for slots and sets but template ids
// for modifiers and meshes. The lists depend on each other: m_iconCrystalsGeneric and
// m_iconCrystalSets fix the valid numbers for their sister lists.
class CrystalSettings final : public TemplateObject {
  QORV_TYPE(CrystalSettings, TemplateObject)
 public:
  // One row of the table that GetMeshDataForArtifact() searches by slot and faction.
  struct CrystalMeshData {
    QORV_STRUCT(CrystalMeshData)
    Ref<qorv::Mesh> Mesh() const;

    Enums::FACTION m_faction = Enums::FACTION::GENERIC;
    // Slots start at 1, so a row left at 0 matches no real slot.
    int32_t m_slot = 0;
    // Template id that Mesh() resolves.
    int32_t m_crystalMeshTID = 0;
  };
  // One row of the modifier icon table. A modifier may have several rows, one for each category.
  // Their order matters, because the first with an icon serves the categories that have no row of
  // their own.
  struct CrystalModifierIconData {
    QORV_STRUCT(CrystalModifierIconData)
    Enums::CrystalModifierType m_modifier = Enums::CrystalModifierType::NONE;
    Enums::CrystalModifierCategory m_category = Enums::CrystalModifierCategory::NONE;
    // 0 counts as no icon.
    int32_t m_iconTID = 0;
  };

  // Slots and sets are numbered from 1. Each returns null if the number is invalid.
  Ref<Sprite> GetIconForCrystal(int32_t a_slotNum, Enums::FACTION a_faction) const;
  Ref<Sprite> GetIconForCrystalBG(int32_t a_slotNum) const;
  // Both values of a_activated give the same sprite. The active look comes from
  // GetIconForCrystalSetActive().
  Ref<Sprite> GetIconForCrystalSet(int32_t a_setNum, bool a_activated) const;
  // Valid set numbers are those of m_iconCrystalSets, here and in GetIconForCrystalSetActive().
  Ref<Sprite> GetIconForCrystalSetLight(int32_t a_setNum) const;
  Ref<Sprite> GetIconForCrystalSetActive(int32_t a_setNum) const;
  // Each returns the template id of a sprite, or 0 if there is none.
  int32_t GetIconForCrystalModifier(Enums::CrystalModifierType a_mod, Enums::CrystalModifierCategory a_cat) const;
  int32_t GetIconForCrystalModifier(const std::string& a_templateName) const;
  // a_bracket is a rating from 0 to 4, see CrystalServices::GetRating().
  LocalizationText* GetTextForEfficencyRating(int32_t a_bracket) const;
  Color32 GetColorForEfficencyRating(int32_t a_bracket) const;
  // Returns null if no row matches. Otherwise the result points into this object and must not
  // outlive it.
  const CrystalMeshData* GetMeshDataForArtifact(int32_t a_slot, Enums::FACTION a_faction) const;
  // This and the two gradient getters return the last entry for a faction past the end of their
  // list, and a default value if the list is empty.
  Ref<Material> GetFactionMaterialForCrystal(Enums::FACTION a_faction) const;
  Gradient GetCrystalUpgradeFXDebrisGradient(Enums::FACTION a_faction) const;
  Gradient GetCrystalUpgradeFXGlowGradient(Enums::FACTION a_faction) const;
  Color32 NoOwnerBonusSetColor() const { return m_noOwnerBonusSetColor; }
  Color32 InactiveBonusSetColor() const { return m_inactiveBonusSetColor; }
  Color32 ActiveBonusSetColor() const { return m_activeBonusSetColor; }
  const Ref<Sprite>& QuestionMarkIcon() const { return m_questionMarkIcon; }

 private:
  static Ref<LocalizationText> EfficiencyTitle(const char* a_key);
  // Picks from a_icons after reducing a_setID to a number from 1, so 103 and 3 give the same icon.
  Ref<Sprite> SetIcon(const std::vector<Ref<Sprite>>& a_icons, int32_t a_setID) const;

  // Set by the .data file.
  std::vector<Ref<Sprite>> m_iconCrystalBGs;
  std::vector<Ref<Sprite>> m_iconCrystalsAlien;
  std::vector<Ref<Sprite>> m_iconCrystalsMilitary;
  std::vector<Ref<Sprite>> m_iconCrystalsMutant;
  std::vector<Ref<Sprite>> m_iconCrystalsScrapper;
  std::vector<Ref<Sprite>> m_iconCrystalsTech;
  // Its length is the highest valid slot for the icons of all factions. Shortening it hides the
  // last slots of the others too.
  std::vector<Ref<Sprite>> m_iconCrystalsGeneric;
  // Its length is the highest valid set number, also for the light and active lists below.
  std::vector<Ref<Sprite>> m_iconCrystalSets;
  std::vector<Ref<Sprite>> m_iconCrystalSetsLight;
  std::vector<Ref<Sprite>> m_iconCrystalSetsActive;
  std::vector<CrystalMeshData> m_crystalMeshData;
  // The next three are by faction, starting with GENERIC.
  std::vector<Ref<Material>> m_crystalFactionMaterials;
  std::vector<Gradient> m_crystalFXUpgradeDebrisGradients;
  std::vector<Gradient> m_crystalFXUpgradeGlowGradients;
  // For a modifier without a row of the wanted category, the earliest row with an icon is used.
  std::vector<CrystalModifierIconData> m_crystalModifierIcons;
  Ref<Sprite> m_questionMarkIcon;
  // Each title starts with a text from its own key, so it is set even before any data is loaded.
  // The number in the name is the rating that selects the title and the colour after it.
  Ref<LocalizationText> m_efficiencyTitle0 = EfficiencyTitle("EfficiencyTitle_0");
  Color32 m_efficiencyColor0;
  Ref<LocalizationText> m_efficiencyTitle1 = EfficiencyTitle("EfficiencyTitle_1");
  Color32 m_efficiencyColor1;
  Ref<LocalizationText> m_efficiencyTitle2 = EfficiencyTitle("EfficiencyTitle_2");
  Color32 m_efficiencyColor2;
  Ref<LocalizationText> m_efficiencyTitle3 = EfficiencyTitle("EfficiencyTitle_3");
  Color32 m_efficiencyColor3;
  Ref<LocalizationText> m_efficiencyTitle4 = EfficiencyTitle("EfficiencyTitle_4");
  Color32 m_efficiencyColor4;
  Color32 m_noOwnerBonusSetColor;
  Color32 m_inactiveBonusSetColor;
  Color32 m_activeBonusSetColor;
};

}  // namespace qorv
