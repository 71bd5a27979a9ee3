// Part of UnitDetailsUI: the crystals of a unit, and its exhaustion.
#include "assets/AssetCacher.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/town/TownData.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/InspectionCleansePanelUI.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/ConfirmUI.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/crystals/CrystalInspectionUI.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/crystals/EquippedCrystalDetailsEntry.h"
#include "ui/crystals/EquippedCrystalsPanel.h"
#include "ui/crystals/InspectionUIArtifactPanel.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/widgets/ColorPulseAnimationHelper.h"

namespace qorv {

// --- Crystals ---

void UnitDetailsUI::PrepareCrystals(const UnitTemplate& a_unit) {
  if (!m_equippedCrystals) return;
  const PlayerData* player = PlayerData::Current();
  const bool isOwned = player && player->Town->GetCitizenDataByID(a_unit.UnitTemplateID);
  UIUtils::SetActive(m_equippedCrystals, isOwned);
  if (m_statPanelRect) m_statPanelRect->SetAt(isOwned ? m_statPanelWithArtifactsPos : m_statPanelWithoutArtifactsPos);

  const bool hasReceivedCrystal = CrystalServices::HasReceivedCrystal();
  if (hasReceivedCrystal && !m_artifactPanel && m_artifactPanelTID != 0) {
    m_artifactPanel = AssetCacher::Get().InstantiateComponent<InspectionUIArtifactPanel>(m_artifactPanelTID);
  }
  if (hasReceivedCrystal && m_artifactPanel) {
    m_artifactPanel->Init(this);
    m_artifactPanel->Owner().SetParent(m_artifactPanelParent.Get(), Keep::Local);
    m_artifactPanel->SetArsenalButtonInteractive(!Screens::Fight() || !Screens::Fight()->IsScouting());
  }
  UIUtils::SetActive(m_artifactsNotActiveGO, !hasReceivedCrystal);
}

void UnitDetailsUI::LoadEquippedCrystals() {
  if (!m_equippedCrystals || !m_citizenTemplate) return;
  Ref<CrystalSlotData> slots;
  if (m_citizenData) {
    slots = m_citizenData->CrystalSlotData;
    if (!slots) {
      slots = New<CrystalSlotData>(m_citizenTemplate->Faction);
      slots->OwnerTemplateID = m_citizenTemplate->UnitTemplateID;
    }
  }
  m_equippedCrystals->SetData(slots);
  if (m_artifactPanel && m_citizenData) m_artifactPanel->SetFill(Current::Game(), m_citizenData.Get());
}

void UnitDetailsUI::OnCrystalSlotClicked(EquippedCrystalDetailsEntry* a_slot) {
  if (!a_slot) return;
  CrystalInstance* crystal = a_slot->CrystalInstance();
  if (!crystal) {  // an empty slot opens the crystal inventory
    const bool isScouting = Screens::Fight() && Screens::Fight()->IsScouting();
    return isScouting ? OnDisabledArtifactArsenalButtonClicked(&a_slot->Owner()) : OnArtifactArsenalButtonClicked();
  }
  if (!m_crystalActionsUI) {
    const int32_t screen = GameSettings::Screens().CrystalInspectionTID();
    m_crystalActionsUI = UIManager::Get().OpenUI<CrystalInspectionUI>(screen);
    if (!m_crystalActionsUI) return;
    m_crystalActionsUI->del_CrystalUpgraded.Add(this, &UnitDetailsUI::OnCrystalUpgraded);
  }
  m_crystalActionsUI->UpdateView(crystal, m_citizenData->CrystalSlotData, Enums::Position::Center);
  m_crystalActionsUI->SetOwner(m_citizenData.Get());
}

void UnitDetailsUI::OnCrystalUpgraded(CrystalInstance* /*a_crystal*/) {
  if (!m_citizenTemplate) return;
  UpdateUnitAttributes(m_showExhaustion);
  LoadEquippedCrystals();
}
void UnitDetailsUI::OnCrystalUnequipped(CrystalInstance* a_crystal) {
  OnCrystalUpgraded(a_crystal);
  if (m_crystalActionsUI) m_crystalActionsUI->Destroy();
  m_crystalActionsUI = nullptr;
}

void UnitDetailsUI::OnSetEffectsUpdated() {
  if (m_equippedCrystalDetails) m_equippedCrystalDetails->RefreshSetHighlighting();
  if (ArsenalUI* arsenal = ArsenalUI::Instance()) arsenal->UpdateCitizen(m_citizenData.Get());
}

void UnitDetailsUI::OnArtifactsNotActivated() {
  if (m_colorPulseAnimator && !CrystalServices::HasReceivedCrystal()) m_colorPulseAnimator->EnablePulse(true);
}

void UnitDetailsUI::OnArtifactArsenalButtonClicked() {
  ArsenalUI* arsenal = ArsenalUI::Instance();
  const Ref<CitizenData> citizen = m_citizenData;
  ClickedCloseButton();
  if (arsenal) {
    arsenal->SwitchToCrystalMangement(citizen.Get());
  } else if (InspectionScreens* inspection = Screens::Inspection()) {
    inspection->OpenCrystalLibrary(citizen.Get());
  }
}
void UnitDetailsUI::OnDisabledArtifactArsenalButtonClicked(SceneObject* a_parent) {
  if (!a_parent) return;
  HUDFloatyTxt::EmitFloatyTextFromObject(m_artifactButtonDisabledTooltipLT, a_parent, {}, 2,
                                         HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}

// --- Exhaustion ---

// The panel requires an open arsenal, because ArsenalUI does the cleansing.
void UnitDetailsUI::CheckExhaustion(bool a_showExhaustion) {
  m_showExhaustion = a_showExhaustion;
  const bool isCleansed = m_radiationCleansedFX && m_radiationCleansedFX->Active();
  const bool mayCleanse = a_showExhaustion && !isCleansed && ArsenalUI::Instance();
  const bool isExhausted = mayCleanse && PlayerExhaustionData::IsExhausted(m_citizenData.Get());
  ShowCleansePanel(isExhausted);
  if (!isExhausted || !m_cleansePanelUI) return;

  const int32_t cost = PlayerExhaustionData::CleanseCost(m_citizenData.Get());
  m_cleansePanelUI->SetCleanseCost(cost);
  const WorldRegionTownNameHUDUI* bar = Screens::TopBar();
  const bool mayBuyMore = !bar || !bar->HiddenForCombat();
  const int32_t balance = PlayerData::Current()->Info->GetResourceBalance(RTYPE::TP);
  m_cleansePanelUI->SetCleanseButtonInteractive(mayBuyMore || balance >= cost);
  m_cleansePanelUI->SetTimeLeftText(ArsenalUI::GetTimeTilCleanse());
}

void UnitDetailsUI::ShowCleansePanel(bool a_show) {
  if (a_show && !m_cleansePanelUI && m_cleansePanelTID != 0) {
    m_cleansePanelUI = AssetCacher::Get().InstantiateComponent<InspectionCleansePanelUI>(m_cleansePanelTID,
                                                                                         m_cleansePanelParent.Get());
    if (m_cleansePanelUI) m_cleansePanelUI->Init(this);
  }
  UIUtils::SetActive(m_cleansePanelUI, a_show);
}

void UnitDetailsUI::ClickedOnCleanse() {
  const Ref<UnitDetailsUI> self = this;
  ConfirmUI::CreateConfirmUICurrencyNormal(
      m_cleanseText, ConfirmUI::ConfirmType::Cleanse, RTYPE::TP, PlayerExhaustionData::CleanseCost(m_citizenData.Get()),
      [self](RTYPE, int32_t) {
        if (self) self->OnCleanseConfirmed();
      },
      nullptr, "CleanseUnitsFromArsenal");
}

void UnitDetailsUI::OnCleanseConfirmed() {
  ArsenalUI* arsenal = ArsenalUI::Instance();
  if (!arsenal || !m_citizenData) return;
  UIUtils::SetActive(m_radiationCleansedFX, true);
  ShowCleansePanel(false);
  if (UIRenderTextureCamera::HasInstance()) {
    UIRenderTextureCamera::Instance()->TriggerUnitAnimation("Celebrate", false, 0.25f);
  }
  arsenal->CleanseUnit(m_citizenData->TemplateID());
}

}  // namespace qorv
