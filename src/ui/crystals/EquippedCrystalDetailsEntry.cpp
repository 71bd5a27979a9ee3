/*
 * Displays one crystal slot of a unit, either with its crystal or as an empty slot. UpdateView()
 * is the entry point and leads to ShowCrystal() or SetEmpty(), which set the same pictures so that
 * nothing from the previous state remains. m_viewInitComplete records that one of them has run,
 * and OnStarted() relies on it. A click is passed on through del_CrystalViewClicked and marks the
 * crystal as viewed.
 */
#include "ui/crystals/EquippedCrystalDetailsEntry.h"

#include "engine/screen/Button.h"
#include "engine/screen/Picture.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalPropertyModifier.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/crystals/CrystalSettings.h"

namespace qorv {

QORV_DESCRIBE(EquippedCrystalDetailsEntry) {
  QORV_FIELDS(m_slotNum, m_crystalBGImage, m_crystalImage, m_setImage, m_rarityBG, m_primaryEffectIcon, m_levelBG,
              m_levelValueText, m_openButton, m_maxValueText, m_bgTintCitizen, m_setTintCitizen);
  QORV_METHODS(OnShowDetails);
}

EquippedCrystalDetailsEntry::EquippedCrystalDetailsEntry()
    : m_maxValueText(New<LocalizationText>("Numbers", "MaxValueIndicator")) {}
EquippedCrystalDetailsEntry::~EquippedCrystalDetailsEntry() = default;

EquippedCrystalDetailsEntry::Crystal* EquippedCrystalDetailsEntry::CrystalInstance() const {
  return m_crystalInstance.Get();
}

SceneObject* EquippedCrystalDetailsEntry::OpenButton() const {
  // Returns the scene object that holds the button, or null if no button is set.
  return m_openButton ? &m_openButton->Owner() : nullptr;
}

void EquippedCrystalDetailsEntry::OnStarted() {
  // UpdateView() may run before the entry starts. Without this check, the crystal it displayed
  // would be replaced by an empty slot.
  if (!m_viewInitComplete) SetEmpty(m_slotNum);
}

void EquippedCrystalDetailsEntry::UpdateView(Crystal* a_crystalInstance, Ref<CrystalSlotData> a_crystalSlotData,
                                             int32_t a_emptySlotNum) {
  // Drops an inventory left from earlier use, so that OnShowDetails() does not pass on an old one.
  m_inventoryData = nullptr;
  m_SlotData = std::move(a_crystalSlotData);
  m_viewInitComplete = true;
  if (a_crystalInstance) {
    ShowCrystal(*a_crystalInstance);
  } else {
    // a_emptySlotNum matters only here. With a crystal, the slot comes from its attributes.
    SetEmpty(a_emptySlotNum);
  }
}

void EquippedCrystalDetailsEntry::ShowCrystal(Crystal& a_crystal) {
  // The qualified name calls exactly this version, even if a derived class overrides Clear(). It
  // runs before Init(), so that it can't wipe the new crystal.
  TokenView::Clear();
  Init(&a_crystal);
  m_crystalInstance = &a_crystal;
  const CrystalSettings& settings = GameSettings::Crystals();
  const CrystalAttributeData& attributes = *a_crystal.AttributeData;
  CrystalServices::ShowSprite(m_crystalBGImage, settings.GetIconForCrystalBG(attributes.Slot));
  CrystalServices::ShowSprite(m_crystalImage, settings.GetIconForCrystal(attributes.Slot, attributes.Faction));
  CrystalServices::Tint(m_crystalImage, Color(m_bgTintCitizen));
  CrystalServices::ShowSprite(m_setImage, settings.GetIconForCrystalSet(attributes.SetIndex, false));
  CrystalServices::Tint(m_setImage, Color(m_setTintCitizen));
  UIUtils::SetActive(m_rarityBG, true);
  CrystalServices::Tint(m_levelBG, GameSettings::Tokens().GetRarityColorTint(attributes.Rarity));

  // The primary modifier is dereferenced below without a null check, so this has to be tested
  // first.
  const bool hasPrimary = a_crystal.HasValidPrimaryModifier();
  UIUtils::SetActive(m_primaryEffectIcon, hasPrimary);
  if (!hasPrimary) return;
  const Ref<CrystalPropertyModifier> primary = a_crystal.GetPrimaryPropertyModifier();
  SpriteDisplayData::UpdateImage(m_primaryEffectIcon,
                                 settings.GetIconForCrystalModifier(primary->ModifierType(), primary->Category()));
  CrystalServices::ShowLevel(m_levelValueText, a_crystal, m_maxValueText);
}

void EquippedCrystalDetailsEntry::SetEmpty(int32_t a_slotNum) {
  Clear();
  // Set here too, because OnStarted() calls this method directly.
  m_viewInitComplete = true;
  m_crystalInstance = nullptr;
  // The background still depends on the slot, so an empty slot keeps its own shape. An invalid
  // number gives a null sprite.
  CrystalServices::ShowSprite(m_crystalBGImage, GameSettings::Crystals().GetIconForCrystalBG(a_slotNum));
  UIUtils::SetActive(m_crystalImage, false);
  UIUtils::SetActive(m_setImage, false);
  UIUtils::SetActive(m_rarityBG, false);
  // The level background is not hidden but gets the STARTER tint, which replaces the rarity colour
  // of the previous crystal.
  CrystalServices::Tint(m_levelBG, GameSettings::Tokens().GetRarityColorTint(Enums::RARITY::STARTER));
  UIUtils::SetActive(m_primaryEffectIcon, false);
}

void EquippedCrystalDetailsEntry::SetOpenButtonInteractive(bool a_interactive) {
  UIUtils::SetInteractive(m_openButton, a_interactive);
}

void EquippedCrystalDetailsEntry::OnShowDetails() {
  // Raised for empty slots too, so listeners must expect an entry without a crystal. They run
  // before the crystal is marked as viewed and can still see its old state.
  del_CrystalViewClicked.Raise(this);
  // Tested after the event, because a listener may have emptied this entry.
  if (m_crystalInstance) CrystalServices::MarkAsViewed(*m_crystalInstance, m_inventoryData.Get());
}

}  // namespace qorv
