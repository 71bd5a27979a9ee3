#include "ui/crystals/CrystalInspectionUI.h"

#include <algorithm>
#include <utility>

#include "assets/AssetCacher.h"
#include "engine/content/ContentCheck.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/CellLayout.h"
#include "engine/screen/Display.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/Visual.h"
#include "engine/view/Drawn.h"
#include "engine/view/Material.h"
#include "engine/view/Mesh.h"
#include "engine/view/MeshDrawn.h"
#include "engine/view/Particles.h"
#include "engine/view/Sprite.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "net/TimeUtility.h"
#include "simulation/economy/crystals/CrystalAttributeData.h"
#include "simulation/economy/crystals/CrystalAttributeManager.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/crystals/CrystalPropertyModifier.h"
#include "simulation/economy/crystals/CrystalSetManager.h"
#include "simulation/economy/crystals/CrystalSlotAttributes.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/economy/safes/CostTableManager.h"
#include "simulation/economy/safes/DustStoreData.h"
#include "simulation/economy/safes/PayThroughManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/events/QorvEventInstance.h"
#include "store/shop/purchases/QorvDustStoreCrystalSlotPurchaseProcess.h"
#include "store/shop/shelves/QorvDustStoreCrystalSlotItem.h"
#include "ui/army/TokenSettings.h"
#include "ui/army/TokenView.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/crystals/CrystalEntry.h"
#include "ui/crystals/CrystalInspectionStatEntry.h"
#include "ui/crystals/CrystalInspectionUnitPanel.h"
#include "ui/crystals/CrystalInventoryEntry.h"
#include "ui/crystals/CrystalInventoryUI.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/crystals/CrystalSettings.h"
#include "ui/crystals/EquippedCrystalsPanel.h"
#include "ui/events/MeteorMeltdownEventDetailsPanel.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/hud/ResourceSettings.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

QORV_DESCRIBE(CrystalInspectionUI) {
  QORV_FIELDS(m_panel, m_titleGO, m_TitleText, m_crystalImage, m_setImage, m_RarityTintItems, m_levelGO,
              m_levelValueText, m_tokenView, m_clickBlocker, m_fadeBG, m_setPanelPopupButton, m_mesh, m_meshMaterial,
              m_meshSetIcon, m_meshLevelText, m_explodeParticleRenderer, m_materializeParticleRenderer, m_unitPanelTID,
              m_unitPanelParent, m_primaryStatEntryTID, m_questionMarkPrimaryStatEntryTID, m_primaryStatParent,
              m_inspectionStatEntryTID, m_secondaryStatParent, m_placeholderStatImages, m_placeholderParentObject,
              m_successSkipText, m_failSkipText, m_setContentGO, m_setIcons, m_setDescriptionText,
              m_setBonusPopupParent, m_setBonusPopupTID, m_buyButton, m_buyButtonIcon, m_buyButtonAmount, m_sellButton,
              m_recycleButton, m_equipButton, m_unequipButton, m_unequipButtonIcon, m_unequipCostText, m_upgradeButton,
              m_upgradeButtonIcon, m_showUpgradeInfoBtn, m_hideUpgradeInfoBtn, m_upgradeCostText, m_upgradeRiskGO,
              m_maxLevelGO, m_upgradeTextMoveTime, m_debrisGradientsParticleSystems, m_glowGradientsParticleSystems,
              m_maxValueText, m_slots, m_isEquippable);
  QORV_METHODS(OnSellCrystalClicked, OnRecycleCrystalClicked, OnEquipCrystalClicked, OnUnequipCrystalClicked,
               OnBuyCrystalClicked, OnClickedSetBonus, OnUpgradeCrystalClicked, ClickedShowUpgradeInfoButton,
               ClickedHideUpgradInfoButton, AdvanceAnimation);
  type.Method("Animator_SeenOutcome", &Self::Animator_SeenOutcome).With(New<AwaitedCall>());
  QORV_METHODS(Animator_UpdateLevelText, Animator_UpdateAllStatValues, Animator_UpdateStatValuesWithDelay,
               Animator_ShowNextUpgradeValues, Animator_ShowNextLevelValue);
  type.Method("Animator_OnUpgradeSucceedFinished", &Self::Animator_OnUpgradeSucceedFinished).With(New<AwaitedCall>());
  type.Method("Animator_OnUpgradeFailFinished", &Self::Animator_OnUpgradeFailFinished).With(New<AwaitedCall>());
  QORV_METHODS(Animator_OnShowNewStoreModel);
}

Event<CrystalInstance*> CrystalInspectionUI::del_CrystalUnequiped;
Event<bool> CrystalInspectionUI::OnShowCrystalInspection;
Event<CrystalInstance*> CrystalInspectionUI::OnShowUpgradeScreen;
LogSubSystem& CrystalInspectionUI::SubSys = LogSubSystem::Create("CrystalInspectionUI");

CrystalInspectionUI::CrystalInspectionUI() : m_maxValueText(New<LocalizationText>("Numbers", "MaxValueIndicator")) {}
CrystalInspectionUI::~CrystalInspectionUI() = default;

// --- Opening and closing ---

void CrystalInspectionUI::OnCreated() {
  CrystalInventoryUI::OnCrystalEquipCallback.AddWhileRunning(this, &CrystalInspectionUI::OnCrystalEquipped);
  QorvDustStoreCrystalSlotPurchaseProcess::OnPurchaseCrystalFail.AddWhileRunning(this, &CrystalInspectionUI::Destroy);
  Display::OnChanged.AddWhileRunning(this, &CrystalInspectionUI::OnDisplayChanged);
}
void CrystalInspectionUI::OnEnabled() {
  QorvBaseUI::OnEnabled();
  m_isLeaving = false;
  InspectionScreens* inspection = Screens::Inspection();
  if (inspection && m_showUpgradeInfoBtn && m_hideUpgradeInfoBtn) {
    OnShowingNextUpgradeStatsChanged(inspection->ShowingNextLevelStat());
    inspection->del_onShowingNextLevelStatsChanged.Add(this, &CrystalInspectionUI::OnShowingNextUpgradeStatsChanged);
  }
  OnShowUpgradeScreen.Add(this, &CrystalInspectionUI::OnCrystalUpgradeCallback);
  OverlayNameplate(false);
}

void CrystalInspectionUI::OnStarted() {
  ShowResource(m_upgradeButtonIcon, Enums::RTYPE::DUST);
}
void CrystalInspectionUI::ShowResource(const Ref<Picture>& a_icon, Enums::RTYPE a_type) {
  const bool isSmall = a_icon && a_icon->Owner().Rect() && a_icon->Owner().Rect()->Width() < 60;
  SpriteDisplayData::UpdateImage(a_icon, CrystalServices::ResourceIcon(a_type, isSmall));
}

void CrystalInspectionUI::OnDisabled() {
  QorvBaseUI::OnDisabled();
  RaiseClosed();  // UIManager may have closed the screen without calling Destroy()
  DestroyStatEntries();
  if (InspectionScreens* inspection = Screens::Inspection()) {
    inspection->del_onShowingNextLevelStatsChanged.Remove(this, &CrystalInspectionUI::OnShowingNextUpgradeStatsChanged);
  }
  OnShowUpgradeScreen.Remove(this, &CrystalInspectionUI::OnCrystalUpgradeCallback);
  OverlayNameplate(true);
}

// Releases the references to other screens, because these own this screen, too.
void CrystalInspectionUI::OnDestroyed() {
  m_buyCallback = nullptr;  // owns the shop item, which owns this screen (reference cycle)
  m_uiToClose = nullptr;
  m_eventParent = nullptr;
  Entry = nullptr;
}

// UnitDetailsUI displays the town's name plate above its shade. The plate must not cover this screen.
void CrystalInspectionUI::OverlayNameplate(bool a_show) {
  const InspectionScreens* inspection = Screens::Inspection();
  // Null until it is opened for the first time, then only hidden.
  const UnitDetailsUI* details = inspection ? inspection->UnitDetails() : nullptr;
  WorldRegionTownNameHUDUI* topBar = Screens::TopBar();
  if (details && details->Owner().Shown() && topBar) topBar->OverlayTownNameplate(a_show, true, false);
}

void CrystalInspectionUI::Destroy() {
  if (IsClosing()) return;
  m_isLeaving = true;
  UIUtils::SetActive(m_clickBlocker, true);
  if (m_requestingUpgrade) SetRequestingUpgrade(false);  // notifies listeners that wait for the end of the request
  // Reports a successful upgrade now, because its animation will not finish.
  if (std::exchange(m_allowAnimationAdvance, false) && m_isSuccess) del_CrystalUpgraded.Raise(m_crystalInstance.Get());
  OnCloseButton.Raise();
  if (m_crystalInspectionUnitPanel) m_crystalInspectionUnitPanel->Close();
  RaiseClosed();
  BaseClose(true);
}
void CrystalInspectionUI::RaiseClosed() {
  if (std::exchange(m_isCounted, false)) OnShowCrystalInspection.Raise(false);
}

void CrystalInspectionUI::ListenForCloseEvent(CrystalInventoryUI* a_ui) {
  m_listeningForClose = true;
  m_uiToClose = a_ui;
}
void CrystalInspectionUI::StopListeningForCloseEvent(CrystalInventoryUI* a_ui) {
  if (m_uiToClose && m_uiToClose.Get() != a_ui) return;
  m_listeningForClose = false;
  m_uiToClose = nullptr;
}

// --- Content ---

CrystalInspectionUI::Crystal* CrystalInspectionUI::CrystalInstance() const {
  return m_crystalInstance.Get();
}

void CrystalInspectionUI::UpdateView(Crystal* a_crystal, Ref<CrystalInventory> a_inventory,
                                     Enums::Position a_position) {
  m_inventoryData = std::move(a_inventory);
  UpdateView(a_crystal, a_position);
}
void CrystalInspectionUI::UpdateView(Crystal* a_crystal, Ref<CrystalSlotData> a_slotData, Enums::Position a_position) {
  m_SlotData = std::move(a_slotData);
  UpdateView(a_crystal, a_position);
}

void CrystalInspectionUI::UpdateView(Crystal* a_crystal, Enums::Position a_position) {
  if (!a_crystal) return;
  m_animatingUpdates = false;
  m_panelPosition = a_position;
  SetRequestingUpgrade(false);
  ShowNextLevelStats(false);
  m_nextCrystalInstance = nullptr;
  m_crystalInstance = a_crystal;

  const CrystalSettings& settings = GameSettings::Crystals();
  const CrystalAttributeData& attributes = *a_crystal->AttributeData;
  if (m_tokenView) {
    m_tokenView->Clear();
    m_tokenView->Init(a_crystal);
  }
  SetLevelText();
  if (m_eventParent) {
    m_eventValue = m_eventParent->GetCurrencyValue(*a_crystal);
    m_eventCurrencyIcon = m_eventParent->GetMarketIcon(true);
  }
  ShowRemoveCost();
  UIUtils::SetInteractive(m_recycleButton, CanRecycle());

  LocalizationText* title = Crystal::GetCrystalDisplayName(attributes);
  UIUtils::SetText(m_TitleText, title);
  UIUtils::SetActive(m_titleGO, title);
  CrystalServices::ShowSprite(m_crystalImage, settings.GetIconForCrystal(attributes.Slot, attributes.Faction));
  CrystalServices::ShowSprite(m_setImage, settings.GetIconForCrystalSet(attributes.SetIndex, false));
  SetRarityTint(attributes.Rarity);
  UIUtils::SetInteractive(m_setPanelPopupButton, true);
  CreateStatEntries();
  RefreshSetHighlighting(attributes.SetIndex, a_crystal);
  RefreshSellButton();
  RefreshEquipButton();
  const bool canUpgrade = a_crystal->GetCanUpgrade();
  UIUtils::SetMadlibArgs(m_upgradeCostText, "NUM", canUpgrade ? a_crystal->GetCurrencyCostToLevelUp() : 0, true);
  UIUtils::SetInteractive(m_showUpgradeInfoBtn, canUpgrade);
  UIUtils::SetInteractive(m_hideUpgradeInfoBtn, canUpgrade);
  FinishInit();
}

void CrystalInspectionUI::ShowRemoveCost() {
  const CostTableAddress price = CrystalEntry::GetRemoveCostTableAddress(m_crystalInstance.Get());
  m_shownRemoveCost = price.Cost();
  UIUtils::SetMadlibArgs(m_unequipCostText, "NUM", m_shownRemoveCost, true);
  ShowResource(m_unequipButtonIcon, price.CostType());
}

void CrystalInspectionUI::UpdateWithStoreView(Ref<QorvDustStoreCrystalSlotItem> a_item,
                                              std::function<void()> a_buyCallback) {
  m_panelPosition = Enums::Position::Center;
  m_dustCrystalItem = std::move(a_item);
  m_buyCallback = std::move(a_buyCallback);
  UIUtils::SetActive(m_levelGO, false);

  const CrystalSettings& settings = GameSettings::Crystals();
  const DustStoreCrystalSlotData& slot = *m_dustCrystalItem->m_crystalSlotData;
  const Enums::RARITY rarity = slot.m_rarityData ? slot.m_rarityData->m_rarity : Enums::RARITY::COMMON;
  const Enums::FACTION faction = slot.m_factionData ? slot.m_factionData->m_faction : Enums::FACTION::GENERIC;
  if (m_tokenView) {
    m_tokenView->Clear();
    m_tokenView->Init(rarity);
  }
  SetRarityTint(rarity);
  UIUtils::SetActive(m_titleGO, true);
  UIUtils::SetText(m_TitleText, LocSettings::Current().GenericMessageText());
  UIUtils::SetMadlibArgs(m_TitleText, "TEXT", m_dustCrystalItem->Title(), true);
  CrystalServices::ShowSprite(m_crystalImage, settings.GetIconForCrystal(slot.m_crystalSlotID + 1, faction));
  const int32_t set = slot.m_setIDData ? slot.m_setIDData->m_setID : -1;
  if (slot.m_setIDData) {
    if (m_setImage) m_setImage->SetSprite(settings.GetIconForCrystalSet(set, false));
    RefreshSetHighlighting(set, nullptr);
    UIUtils::SetActive(m_setImage, set != -1);
  } else {
    ShowUnknownSet();
  }
  SetCrystalMesh(slot.m_crystalSlotID + 1, faction, set);
  CreateStatEntries();
  // The values of further levels are unknown before the purchase.
  UIUtils::SetInteractive(m_showUpgradeInfoBtn, false);
  UIUtils::SetInteractive(m_hideUpgradeInfoBtn, false);

  SpriteDisplayData::UpdateImage(m_buyButtonIcon,
                                 CrystalServices::ResourceIcon(m_dustCrystalItem->m_resourceType, true));
  UIUtils::SetMadlibArgs(m_buyButtonAmount, "NUM", m_dustCrystalItem->ActualCost().ToInt32(), true);
  FinishInit();
}

void CrystalInspectionUI::ShowUnknownSet() {
  const Ref<Sprite>& mark = GameSettings::Crystals().QuestionMarkIcon();
  const auto show = [&](const Ref<Picture>& a_icon) {
    if (!a_icon) return;
    a_icon->SetSprite(mark);
    a_icon->SetColor({1, 1, 1, 1});
  };
  show(m_setImage);
  for (const Ref<Picture>& icon : m_setIcons) show(icon);
  UIUtils::SetText(m_setDescriptionText, LocSettings::Current().QuestionMark());
  UIUtils::SetInteractive(m_setPanelPopupButton, false);
}

void CrystalInspectionUI::CrystalPurchaseSuccess(Crystal* a_crystal) {
  if (!IsClosing()) UIUtils::SetTrigger(m_baseAnimator, "tBuy");  // the trigger would interrupt the closing animation
  m_crystalInstance = a_crystal;
  m_dustCrystalItem = nullptr;
}

void CrystalInspectionUI::FinishInit() {
  UpdateButtons();
  if (std::exchange(m_initialized, true)) return;
  if (!m_eventParent) m_side = static_cast<int>(m_panelPosition) - static_cast<int>(Enums::Position::Center);
  FitDisplay();
  ShowPosition();
  m_isCounted = true;
  OnShowCrystalInspection.Raise(true);
}
void CrystalInspectionUI::ShowPosition() {
  UIUtils::SetActive(m_fadeBG, m_panelPosition == Enums::Position::Center);
  const char* names[] = {LEFT_ANIM, CENTER_ANIM, RIGHT_ANIM};
  UIUtils::SetBool(m_baseAnimator, names[static_cast<size_t>(m_panelPosition)], true);
}

// Keeps the panel above the arsenal, which is at most 1180 wide. On upright displays, moves it to the lower end,
// because it would otherwise cover all but the first row of the crystals.
void CrystalInspectionUI::FitDisplay() {
  if (m_side == 0) return;
  const bool isLow = Display::IsUpright();
  constexpr float c_drop = 142;  // from the position in landscape orientation
  const float up = std::exchange(m_isLowered, isLow) == isLow ? 0 : isLow ? -c_drop : c_drop;
  const float inward = std::max(0.0f, (Owner().Rect()->Width() - 1224) / 2);
  for (ScreenRect* rect : {m_panel.Get(), m_unitPanelParent ? m_unitPanelParent->Rect() : nullptr}) {
    if (!rect) continue;
    rect->SetAtY(rect->At().y + up);
    // The animation sets the horizontal position.
    rect->SetPivot({0.5f + static_cast<float>(m_side) * inward / rect->Width(), 0.5f});
  }
}

void CrystalInspectionUI::OnDisplayChanged() {
  Start(FitDisplayCR());
}
Routine CrystalInspectionUI::FitDisplayCR() {
  co_await EndOfFrame();  // waits for the new layout
  FitDisplay();
}

void CrystalInspectionUI::SetLevelText() {
  if (!m_levelValueText || !m_crystalInstance) return;
  UIUtils::SetActive(m_levelGO, true);
  CrystalServices::ShowLevel(m_levelValueText, *m_crystalInstance, m_maxValueText);
  UIUtils::SetMadlibArgs(m_meshLevelText, "NUM", m_crystalInstance->Level, true);
}
void CrystalInspectionUI::SetRarityTint(Enums::RARITY a_rarity) {
  const Color tint = GameSettings::Tokens().GetRarityColorTint(a_rarity);
  for (const Ref<Visual>& item : m_RarityTintItems) CrystalServices::Tint(item, tint);
  CrystalServices::Tint(m_TitleText, tint);
}

// --- Owner ---

CitizenData* CrystalInspectionUI::GetOwner() const {
  return m_crystalInstance ? m_crystalInstance->Owner() : nullptr;
}
void CrystalInspectionUI::SetOwner(CitizenData* a_citizen) {
  SetInspectingCitizen(a_citizen);
  UpdateButtons();
}
CitizenData* CrystalInspectionUI::InspectingCitizen() const {
  return m_inspectingCitizen.Get();
}
void CrystalInspectionUI::SetInspectingCitizen(CitizenData* a_citizen) {
  m_inspectingCitizen = a_citizen;
  RefreshSellButton();
  RefreshEquipButton();
}
void CrystalInspectionUI::UpdateInspectionCitizenAndSlot(CitizenData* a_citizen, int32_t a_slot) {
  m_inspectingSlotNum = a_slot;
  m_inspectingSlot = true;
  SetInspectingCitizen(a_citizen);
}
void CrystalInspectionUI::SetForEvent(MeteorMeltdownEventDetailsPanel* a_panel) {
  m_eventParent = a_panel;
}

// --- Buttons ---

void CrystalInspectionUI::UpdateButtons() {
  const bool isWorn = HasOwner();
  const bool isInStore = m_dustCrystalItem != nullptr;
  const bool isForEvent = m_eventParent != nullptr;
  const bool canUpgrade = m_crystalInstance && m_crystalInstance->GetCanUpgrade();
  const bool isOwn = !isInStore && !isForEvent;
  const bool showsUpgrade = (isWorn || m_inventoryData) && canUpgrade && isOwn;
  UIUtils::SetActive(m_upgradeButton, showsUpgrade);
  UIUtils::SetActive(m_upgradeRiskGO, showsUpgrade && m_crystalInstance->Level > 1);  // the first upgrade is certain
  UIUtils::SetActive(m_unequipButton, isWorn && !isForEvent);
  UIUtils::SetActive(m_sellButton, !isWorn && isOwn);
  UIUtils::SetActive(m_equipButton, !isWorn && m_inventoryData && isOwn);
  UIUtils::SetActive(m_maxLevelGO, !canUpgrade && !isInStore);
  UIUtils::SetActive(m_buyButton, isInStore);
  const bool isSoldOut = isInStore && m_dustCrystalItem->Availability() == Item::Availability::NotAvailable;
  UIUtils::SetInteractive(m_buyButton, !isSoldOut);
  UIUtils::SetActive(m_recycleButton, isForEvent);
}

void CrystalInspectionUI::RefreshSellButton() {
  const bool isShown = !m_eventParent && !(m_unequipButton && HasOwner());
  UIUtils::SetActive(m_sellButton, isShown);
  if (isShown) UIUtils::SetInteractive(m_sellButton, m_crystalInstance && !HasOwner());
}
void CrystalInspectionUI::RefreshEquipButton() {
  const bool isShown = !m_eventParent && !(m_unequipButton && HasOwner());
  UIUtils::SetActive(m_equipButton, isShown);
  if (isShown) UIUtils::SetInteractive(m_equipButton, CanEquip());
}
bool CrystalInspectionUI::CanEquip() const {
  if (!m_crystalInstance || HasOwner() || !m_isEquippable) return false;
  const CrystalAttributeData& attributes = *m_crystalInstance->AttributeData;
  const CrystalSlotData* slots = m_slots ? m_slots->data() : nullptr;
  if (slots && slots->GetCrystalInSlot(attributes.SlotIndex()) == m_crystalInstance.Get()) return false;
  if (m_inspectingSlot && m_inspectingSlotNum != attributes.Slot) return false;
  const UnitTemplate* unit = m_inspectingCitizen ? m_inspectingCitizen->Template() : nullptr;
  return unit && (attributes.Faction == Enums::FACTION::GENERIC || attributes.Faction == unit->Faction);
}
bool CrystalInspectionUI::CanRecycle() const {
  const QorvEventInstance* event = m_eventParent ? m_eventParent->EventInstance() : nullptr;
  return event && event->GetEventState(TimeUtility::Server()) == QorvEventState::Active;
}
void CrystalInspectionUI::UnselectEquipButton() {
  if (m_equipButton && m_equipButton->Owner().Shown()) UIUtils::SetInteractive(m_equipButton, false);
}

// --- Rows of modifiers ---

void CrystalInspectionUI::DestroyStatEntries() {
  const auto destroy = [](const Ref<CrystalInspectionStatEntry>& a_row) {
    if (a_row) qorv::Destroy(&a_row->Owner());
  };
  destroy(m_primaryStatEntry);
  for (const Ref<CrystalInspectionStatEntry>& row : m_statEntries) destroy(row);
  m_primaryStatEntry = nullptr;
  m_statEntries.clear();
}

void CrystalInspectionUI::CreateStatEntries() {
  DestroyStatEntries();
  CreatePrimaryRow();
  if (!m_crystalInstance || !m_secondaryStatParent) return;
  // If the number of unlocked modifiers has changed, the row with that index plays the animation of an unlocked one.
  const int32_t count = m_crystalInstance->ActiveSecondaryModifierCount();
  const int32_t previous = std::exchange(m_prevActiveSecondaryCount, count);
  for (int32_t i = 0; i < CrystalAttributeData::MAX_SECONDARY_STATS; ++i) {
    const bool wasLocked = count != previous && previous != -1 && count == i;
    auto* row =
        CrystalInspectionStatEntry::CreateSecondaryEntry(m_inspectionStatEntryTID, &m_secondaryStatParent->Owner(),
                                                         m_crystalInstance.Get(), GetOwner(), i, wasLocked, false);
    if (row) m_statEntries.push_back(row);
  }
  for (size_t i = 0; i < m_placeholderStatImages.size(); ++i) {
    UIUtils::SetEnabled(m_placeholderStatImages[i], i >= m_statEntries.size());
  }
  UIUtils::SetActive(m_secondaryStatParent, !m_statEntries.empty());
  UIUtils::SetActive(m_placeholderParentObject, !m_statEntries.empty());
}

void CrystalInspectionUI::CreatePrimaryRow() {
  SceneObject* parent = m_primaryStatParent.Get();
  if (m_crystalInstance) {
    m_primaryStatEntry = CrystalInspectionStatEntry::CreatePrimaryEntry(m_primaryStatEntryTID, parent,
                                                                        m_crystalInstance.Get(), GetOwner(), false);
  } else if (m_dustCrystalItem) {
    const DustStoreCrystalSlotData& slot = *m_dustCrystalItem->m_crystalSlotData;
    if (!slot.m_primaryModNameData) {
      m_primaryStatEntry = AssetCacher::Get().InstantiateComponent<CrystalInspectionStatEntry>(
          m_questionMarkPrimaryStatEntryTID, parent);
      return;
    }
    const Enums::RARITY rarity = slot.m_rarityData ? slot.m_rarityData->m_rarity : Enums::RARITY::COMMON;
    const auto modifier = New<CrystalPropertyPrimaryModifier>(
        CrystalAttributeManager::FindModifier(slot.m_primaryModNameData->m_primaryModName), rarity, 1);
    m_primaryStatEntry =
        CrystalInspectionStatEntry::CreatePrimaryEntry(m_primaryStatEntryTID, parent, modifier.Get(), nullptr, false);
  }
}

void CrystalInspectionUI::PulsePrimaryStatIcon() {
  if (m_primaryStatEntry) m_primaryStatEntry->PulsePrimaryStatIcon();
}

void CrystalInspectionUI::ShowNextLevelStats(bool a_show) {
  if (InspectionScreens* inspection = Screens::Inspection()) inspection->SetShowingNextLevelStat(a_show);
}
void CrystalInspectionUI::ClickedShowUpgradeInfoButton() {
  ShowNextLevelStats(true);
}
void CrystalInspectionUI::ClickedHideUpgradInfoButton() {
  ShowNextLevelStats(false);
}
void CrystalInspectionUI::OnShowingNextUpgradeStatsChanged(bool a_showing) {
  UIUtils::SetActive(m_showUpgradeInfoBtn, !a_showing);
  UIUtils::SetActive(m_hideUpgradeInfoBtn, a_showing);
  if (m_primaryStatEntry) m_primaryStatEntry->SetShowingUpgrade(a_showing);
}

// --- Set bonus ---

void CrystalInspectionUI::RefreshSetHighlighting(int32_t a_setIndex, Crystal* a_crystal) {
  UIUtils::SetActive(m_setContentGO, false);
  const CrystalSetTemplate* set = CrystalSetManager::Find(a_setIndex);
  if (!set || (a_setIndex < 0 && !a_crystal)) return;
  const CitizenData* owner = a_crystal ? a_crystal->Owner() : nullptr;
  size_t matching = 0;
  if (owner) {
    matching = static_cast<size_t>(std::ranges::count_if(
        owner->CrystalSlotData->CrystalSlots(),
        [&](const Ref<Crystal>& a_worn) { return a_worn && a_worn->AttributeData->SetIndex == a_setIndex; }));
  }

  const CrystalSettings& settings = GameSettings::Crystals();
  const Color active(settings.ActiveBonusSetColor());
  const Color inactive(settings.InactiveBonusSetColor());
  CrystalServices::Tint(m_setDescriptionText, matching > 1 ? active : inactive);
  for (size_t i = 0; i < m_setIcons.size(); ++i) {
    if (!m_setIcons[i]) continue;
    const bool isActive = matching >= 2 && i < matching;
    m_setIcons[i]->SetSprite(isActive ? settings.GetIconForCrystalSetActive(a_setIndex)
                                      : settings.GetIconForCrystalSetLight(a_setIndex));
    m_setIcons[i]->SetColor(isActive ? active : i == 0 && owner ? inactive : Color(settings.NoOwnerBonusSetColor()));
  }

  const std::vector<int32_t> requirements = set->GetSetPieceRequirements();
  if (requirements.empty()) return;
  UIUtils::SetActive(m_setContentGO, true);
  if (m_setIcons.size() > 2) UIUtils::SetActive(m_setIcons[2], requirements.size() >= 2);
  const int32_t pieces = std::max(static_cast<int32_t>(matching), requirements[0]);
  UIUtils::SetText(m_setDescriptionText, LocSettings::Current().GenericMessageText());
  UIUtils::SetMadlibArgs(m_setDescriptionText, "TEXT", set->GetDisplayText(pieces), true);
}

// --- 3D model ---

void CrystalInspectionUI::SetCrystalMesh(int32_t a_slot, Enums::FACTION a_faction, int32_t a_setIndex) {
  const CrystalSettings& settings = GameSettings::Crystals();
  const CrystalSettings::CrystalMeshData* model = settings.GetMeshDataForArtifact(a_slot, a_faction);
  if (!model) return;
  if (m_mesh) m_mesh->SetShared(model->Mesh());
  const Ref<Material> material = settings.GetFactionMaterialForCrystal(a_faction);
  if (m_meshMaterial) m_meshMaterial->SetSharedMaterial(material);
  for (const Ref<Particles>& effect : {m_materializeParticleRenderer, m_explodeParticleRenderer}) {
    if (effect) effect->SetSharedMaterial(material);
  }
  for (const Ref<Particles>& debris : m_debrisGradientsParticleSystems) {
    debris->colorOverLife = settings.GetCrystalUpgradeFXDebrisGradient(a_faction);
  }
  for (const Ref<Particles>& glow : m_glowGradientsParticleSystems) {
    glow->colorOverLife = settings.GetCrystalUpgradeFXGlowGradient(a_faction);
  }
  CrystalServices::ShowSprite(m_meshSetIcon,
                              a_setIndex != -1 ? settings.GetIconForCrystalSet(a_setIndex, false) : nullptr);
}

}  // namespace qorv
