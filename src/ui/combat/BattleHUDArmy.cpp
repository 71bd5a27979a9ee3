// Part of BattleHUD: swapping units and cleansing exhausted ones while scouting.
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "net/server_actions/PlayerActions.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/ExhaustionTemplateManager.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"
#include "simulation/player/TownArmyList.h"
#include "store/shop/purchases/RMTPurchasePrompt.h"
#include "ui/army/ArsenalUI.h"
#include "ui/army/UnitDetailsUI.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIManager.h"
#include "ui/base/boxes/HUDFloatyTxt.h"
#include "ui/combat/BattleHUD.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/flow/FightScreens.h"
#include "ui/flow/FullScreenUI.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/flow/OpenScreen.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/shop/QorvShopCategory.h"
#include "ui/shop/QorvShopUI.h"

namespace qorv {

// --- Cleansing ---

std::optional<BattleHUD::Cleansing> BattleHUD::FindCleansing() const {
  auto* army = As<TownArmyExhaustionList>(Screens::Fight() ? Screens::Fight()->ArmyList() : nullptr);
  const ExhaustionTemplate* exhaustion = army ? ExhaustionTemplateManager::Find(army->ExhaustionIndex()) : nullptr;
  if (!exhaustion || !m_battleSquadPanel) return std::nullopt;

  Cleansing result;
  result.exhaustion = army->ExhaustionIndex();
  for (const Ref<BattleSquadEntry>& entry : m_battleSquadPanel->Entries()) {
    const CitizenData* unit = entry ? entry->GetCitizenData().Get() : nullptr;
    if (unit && !army->IsCitizenIDValid(unit->TemplateID())) result.units.push_back(unit->TemplateID());
  }
  result.cost = static_cast<int32_t>(result.units.size()) * exhaustion->m_unitResetCost;
  return result;
}

void BattleHUD::HideTooManyRadiatedPrompt() {
  if (WorldRegionTownNameHUDUI::HasInstance()) WorldRegionTownNameHUDUI::Instance()->AllowResourcesInCombat = false;
}

void BattleHUD::CleanseAllEquippedUnitsClicked() {
  HideTooManyRadiatedPrompt();
  const std::optional<Cleansing> cleansing = FindCleansing();
  if (!cleansing || cleansing->units.empty()) return;  // the units may have recovered while the player was asked
  if (Balance(Enums::RTYPE::TP) < cleansing->cost) {
    if (TownHUDUI::HasInstance()) {
      TownHUDUI::Instance()->OpenShop(QorvShopCategory::CategoryType::ToiletPaper, "CleanseUnitsFromMap");
    }
    return;
  }
  RequestCleansing(*cleansing);
}

void BattleHUD::EmitCantAffordCleansePrompt() {
  HUDFloatyTxt::EmitCenteredFloatyText(m_cantAffordCleanseLT, 2, HUDFloatyTxt::MsgType::GENERIC_LIMITER);
}

void BattleHUD::UpdateCleanseAchievement() {
  ServerActionManager::SendAction(New<CleanseUnitAction>());
  TellMissions({New<MissionCleanseUnitData>()}, ToldTo::Missions);
}

int32_t BattleHUD::GetFirstExhaustionIndex() const {
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->PlayerExhaustionData) return -1;
  const std::vector<int32_t> ids = player->PlayerExhaustionData->GetAllCurrentExhaustionIDs();
  return ids.empty() ? -1 : ids.front();
}

// --- Swapping units ---

void BattleHUD::ClickedOnSwapButton() {
  TownArmyList* army = Screens::Fight() ? Screens::Fight()->ArmyList() : nullptr;
  if (!army) return;
  // Created in the layer of the screens, so that taps outside of the arsenal are caught above the HUDs.
  auto* arsenal = OpenScreen<ArsenalUI>(&QorvUISettings::ArsenalUITID);
  if (!arsenal) return;

  arsenal->ShowShade(true);
  if (arsenal->FullScreen()) arsenal->FullScreen()->SetManageInTownButtons(false);
  const bool tires = As<TownArmyExhaustionList>(army) != nullptr;
  arsenal->InitArsenal(ArsenalUI::ArsenalTab::Units, army, true, false, tires, true);
  arsenal->OnUnitSwapped.Add(m_battleSquadPanel, &BattleSquadPanel::UpdateArmyList);
  ArsenalUI::OnClosed.Add(this, &BattleHUD::ArsenalUIClosed);
  Screens::Fight()->SetQuestTutorialDialogActive(false);
  ClearSelectedUnit();
}

void BattleHUD::ArsenalUIClosed(ArsenalUI* /*a_arsenal*/) {
  ArsenalUI::OnClosed.Remove(this, &BattleHUD::ArsenalUIClosed);
  if (FightScreens* fight = Screens::Fight()) fight->SetQuestTutorialDialogActive(true);
  const bool isScouting = Running() && m_hudMode == HUDMode::SCOUTING;
  if (isScouting && m_battleSquadPanel) m_battleSquadPanel->UpdateArmyList();  // units may have levelled up
}

void BattleHUD::CloseArsenalWindow() {
  for (const auto popup : {&QorvUISettings::ConfirmUITID, &QorvUISettings::CrystalInspectionTID}) {
    if (UIManager::HasInstance()) UIManager::Instance()->CloseUI(IdOfScreen(popup), true);
  }
  UnitDetailsUI* details = Screens::Inspection() ? Screens::Inspection()->UnitDetails() : nullptr;
  if (details) details->DestroyPopup();  // CloseUI is ignored during a level-up
  if (ArsenalUI* arsenal = ArsenalUI::Instance()) arsenal->OnCloseButtonClicked(true);
}

// The countdown may end while the player buys something for his army.
void BattleHUD::CloseShop() {
  MainUICanvas* canvas = MainUICanvas::Instance();
  auto* prompt = canvas ? canvas->Owner().GetInChildren<RMTPurchasePrompt>() : nullptr;
  if (prompt) prompt->CloseUI(true);
  if (QorvShopUI* shop = QorvShopUI::Instance()) {
    shop->ClosePopups();
    shop->CloseUI(false);
  }
}

}  // namespace qorv
