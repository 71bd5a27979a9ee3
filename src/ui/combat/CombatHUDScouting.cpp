// Part of CombatHUDUI: the scouted opponent, and whether the player's army can attack.
#include <algorithm>

#include "client/world/POIInfoView.h"
#include "engine/animation/Animator.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Button.h"
#include "engine/screen/Effects.h"
#include "engine/screen/FitToContent.h"
#include "engine/screen/Layout.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/text/MarkUp.h"
#include "engine/view/Texture.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "services/guild/GuildInfo.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/reports/ExhaustionRequestManager.h"
#include "simulation/combat/reports/PvPTarget.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/TownArmyList.h"
#include "ui/base/GameSettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/base/loading/LoadingPopupUI.h"
#include "ui/combat/BattleSquadEntry.h"
#include "ui/combat/BattleSquadPanel.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/flow/FightScreens.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"

namespace qorv {

using LOCATIONTYPE = Location::LOCATIONTYPE;

static constexpr int32_t c_totalTime = 120;  // seconds, except for points of interest

// Shows or hides a button without changing whether its object is active.
static void SetSeen(const Ref<SceneObject>& a_button, bool a_isSeen) {
  FadeGroup* group = a_button ? a_button->GetOrAdd<FadeGroup>() : nullptr;
  if (!group) return;
  group->SetOpacity(a_isSeen ? 1 : 0);
  group->SetInteractive(a_isSeen);
  group->SetBlocksHits(a_isSeen);
}

// --- Opponent ---

void CombatHUDUI::SetLocationInfo(const Location& a_location) {
  m_locationInfo = a_location;
  const LOCATIONTYPE type = a_location.Type;
  if (type != LOCATIONTYPE::REPLAY) SetSeen(m_swapBtnObj, true);  // a replay may have hidden it
  ShrinkArmy(type == LOCATIONTYPE::REPLAY);
  UIUtils::SetActive(m_startPrompt, type != LOCATIONTYPE::OWNTOWN);
  if (m_retreatBtnCG) m_retreatBtnCG->SetInteractive(true);

  const bool isPlayer = type == LOCATIONTYPE::PVPTOWNS;
  if (isPlayer) SetupOpponentPanelInfo(a_location);
  UIUtils::SetActive(m_retreatBtn_retreatView, isPlayer);
  UIUtils::SetActive(m_retreatBtn_backView, !isPlayer);
  if (isPlayer) {
    CreateCombatTimer();
    StartPreCombatTimer();
  }

  const bool hasRewards = type == LOCATIONTYPE::SUPPLYRUN || type == LOCATIONTYPE::EVENT;
  UIUtils::SetActive(m_poiRewardView, hasRewards);
  if (hasRewards && m_poiRewardView) m_poiRewardView->SetupView();
}

// In replays, the army bar only informs about the attacker's units. It is smaller, so that more of the town is visible.
void CombatHUDUI::ShrinkArmy(bool a_shrinks) {
  const float scale = a_shrinks ? 0.6f : 1;
  if (m_army) m_army->SetLocalScale({scale, scale, 1});
}

void CombatHUDUI::SetupOpponentPanelInfo(const Location& a_location) {
  const CombatManager* combat = Current::Combat();
  const bool isMeteor = combat && combat->IsActivePeriodicPOI(a_location);
  UIUtils::SetActive(m_OpponentPanelObj, !isMeteor);
  UIUtils::SetActive(m_MeteorPanelObj, isMeteor);
  if (isMeteor) {
    UIUtils::SetMadlibArgs(m_meteorTownNameText, "TEXT", a_location.Name, true);
    UIUtils::SetMadlibArgs(m_meteorLevelText, "NUM", a_location.Tier, true);
    Start(ResetNameplateSizing(m_MeteorPanelObj));
  } else {
    ShowOpponent(a_location);
  }

  const bool isReplay = a_location.Type == LOCATIONTYPE::REPLAY;
  UIUtils::SetActive(m_startPrompt, !isReplay);
  UIUtils::SetActive(m_retreatBtnCG, !isReplay);
  UIUtils::SetActive(m_swapBtnObj, !isReplay && !IsArmyLocked());
  if (isReplay) {
    PlayNormalSpeed();
    Start(AttackAfterASecondCR());
  }
}

void CombatHUDUI::ShowOpponent(const Location& a_location) {
  const bool hasELO = CombatType() != CombatMode::SUPPLYRUN && CombatType() != CombatMode::OWN_TOWN;
  UIUtils::SetActive(m_oppELOObj, hasELO);
  // A town has no name until its player has chosen one.
  const std::string name =
      a_location.Name.empty() ? LocalizationText("HUD", "DefaultTownName").Text() : EscapeTags(a_location.Name);
  UIUtils::SetMadlibArgs(m_oppTownNameText, "TEXT", name, true);
  UIUtils::SetMadlibArgs(m_oppTownTierText, "NUM", a_location.Tier, true);
  Start(ResetNameplateSizing(m_OpponentPanelObj));
  if (CombatType() != CombatMode::SUPPLYRUN) UpdateOpponentELO(a_location.ELO);
  UIUtils::SetActive(m_oppGuildPanel, false);
  MoveELO(m_oppELOObj_yPosWOGuildIcon);
  RequestGuild();
}

// The size is only adapted to new texts if FitToContent is enabled after they have been set.
Routine CombatHUDUI::ResetNameplateSizing(Ref<SceneObject> a_nameplate) {
  const Ref<FitToContent> fitter = a_nameplate ? a_nameplate->Get<FitToContent>() : nullptr;
  if (!fitter) co_return;
  fitter->SetEnabled(false);
  co_await NextFrame();
  co_await Seconds(0.1f);
  if (fitter) fitter->SetEnabled(true);
}

void CombatHUDUI::MoveELO(float a_y) {
  if (m_oppELOObj) m_oppELOObj->SetLocalPosition({m_oppELOObj->LocalPosition().x, a_y, 0});
}

void CombatHUDUI::UpdateOpponentELO(int32_t a_elo) {
  UIUtils::SetMadlibArgs(m_oppELOText, "NUM", a_elo, true);
}

void CombatHUDUI::RequestGuild() {
  const CombatManager* combat = Current::Combat();
  const PvPTarget* opponent = combat ? combat->DefendingPlayer.Get() : nullptr;
  QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (!opponent || !opponent->m_player || opponent->m_id.empty() || !guilds) return;
  const Ref<CombatHUDUI> self(this);
  guilds->GetOtherPlayersGuild(
      opponent->m_id,
      [self, id = opponent->m_id](QorvGuildInfo* a_guild) {
        // The player may have left this opponent before the response arrived.
        const CombatManager* now = Current::Combat();
        const PvPTarget* asked = now ? now->DefendingPlayer.Get() : nullptr;
        if (self && asked && asked->m_id == id) self->UpdateGuildInfo(a_guild);
      },
      nullptr);
}

void CombatHUDUI::UpdateGuildInfo(GuildInfo* a_guild) {
  UIUtils::SetActive(m_oppGuildPanel, true);
  MoveELO(m_oppELOObj_yPosWGuildIcon);

  const bool isMember = a_guild && !a_guild->GuildID.empty();
  m_oppGuild = isMember ? a_guild : nullptr;
  LocalizationText* none = LocSettings::Current().NoGuildText();
  const std::string name = isMember ? EscapeTags(a_guild->Name) : none ? none->Text() : "";
  UIUtils::SetMadlibArgs(m_oppGuildNameText, "TEXT", name, true);
  if (isMember && a_guild->BannerImage) return ShowCrest(SpriteHelpers::CreateSprite(a_guild->BannerImage));
  ShowCrest(SpriteDisplayData::GetIcon(GameSettings::Game().m_emptyGuildIconTID));
  if (!isMember) return;
  a_guild->LoadBannerImage([self = Ref(this), guild = Ref<GuildInfo>(a_guild)] {
    const bool isShown = self && self->m_oppGuild == guild;
    if (isShown && guild->BannerImage) self->ShowCrest(SpriteHelpers::CreateSprite(guild->BannerImage));
  });
}

void CombatHUDUI::ShowCrest(const Ref<Sprite>& a_crest) {
  if (!m_oppGuildIcon) return;
  m_oppGuildIcon->SetSprite(a_crest);
  m_oppGuildIcon->Owner().Parent()->SetActive(a_crest != nullptr);
}

// --- Army ---

bool CombatHUDUI::IsArmyLocked() const {
  const TownArmyList* army = Screens::Fight() ? Screens::Fight()->ArmyList() : nullptr;
  if (!army) return true;
  for (int32_t slot = 0; slot < army->OccupantCount(); ++slot) {
    if (!army->IsSlotLocked(slot)) return false;
  }
  return true;
}

void CombatHUDUI::PrepareArmy() {
  if (m_battleSquadPanel) {
    m_battleSquadPanel->SetAttachPoints(this, m_armyAttachPoint.Get());
    m_battleSquadPanel->SetCombatType(CombatType());
    m_battleSquadPanel->SetInScoutingMode(true);
    m_battleSquadPanel->UpdateArmyList();
  }
  DisplayTotalTime();
  ChangeHUDMode(HUDMode::SCOUTING);
}

void CombatHUDUI::DisplayTotalTime() {
  m_combatTime = CombatType() == CombatMode::SUPPLYRUN ? m_locationInfo.InitialCombatTime : c_totalTime;
  UIUtils::SetActive(m_timeRemainingText, false);
  UIUtils::SetActive(m_timeFullTimeText, true);
  const std::string time = LocSettings::Current().GetTimeString(static_cast<float>(m_combatTime));
  UIUtils::SetMadlibArgs(m_timeFullTimeText, "NUM", time, true);
  SetTimer(false);
}

void CombatHUDUI::ClearSelectedUnit() {
  if (m_battleSquadPanel) m_battleSquadPanel->ClearSelection();
}

void CombatHUDUI::RemoveSwapUnitsButton() {
  SetSeen(m_swapBtnObj, false);
}

void CombatHUDUI::SetSwapToggleBtnActive(bool a_active) {
  UIUtils::SetActive(m_swapBtnObj, a_active);
}

void CombatHUDUI::PlaySwapToggleBtnRevealAnim() {
  Animator* animator = m_swapBtnObj ? m_swapBtnObj->GetInChildren<Animator>(true) : nullptr;
  if (!animator) return;
  animator->SetEnabled(true);
  m_swapBtnObj->SetActive(true);
}

void CombatHUDUI::TurnOffToggleBtnGlow() {
  Animator* animator = m_swapBtnObj ? m_swapBtnObj->GetInChildren<Animator>(true) : nullptr;
  if (animator) animator->SetEnabled(false);
  UIUtils::SetActive(m_swapBtnGlow, false);
}

// --- Exhausted units ---

void CombatHUDUI::GenerateWarningNeedMoreNonRadiatedTroops() {
  const std::optional<Cleansing> cleansing = FindCleansing();
  if (cleansing && cleansing->units.empty()) {
    QorvPlatformMessageBox::QorvOK(New<LocalizationText>("Combat", "SeatFree"));
    return;
  }
  if (!m_tooManyRadiatedPromptGO) return;
  if (m_tooManyRadiatedCostTxt) {
    UIUtils::SetMadlibArgs(m_tooManyRadiatedCostTxt, "NUM", cleansing ? cleansing->cost : 0, true);
    UIUtils::SetInteractive(m_tooManyRadiatedCleanseButton, cleansing && Balance(Enums::RTYPE::TP) >= cleansing->cost);
  }
  if (WorldRegionTownNameHUDUI::HasInstance()) WorldRegionTownNameHUDUI::Instance()->AllowResourcesInCombat = true;
  m_tooManyRadiatedPromptGO->SetActive(true);
  if (m_radiatedCurrencyLayoutTransform) Layout::RebuildNow(*m_radiatedCurrencyLayoutTransform);
}

void CombatHUDUI::HideTooManyRadiatedPrompt() {
  UIUtils::SetActive(m_tooManyRadiatedPromptGO, false);
  BattleHUD::HideTooManyRadiatedPrompt();
}

void CombatHUDUI::RequestCleansing(const Cleansing& a_cleansing) {
  ExhaustionRequestManager::Get().RequestClearGroupExhaustion(a_cleansing.cost, a_cleansing.exhaustion,
                                                              a_cleansing.units, LoadingPopupUI::ShowWhileHeld());
}

void CombatHUDUI::RegisterScoutingModeListeners() {
  ExhaustionRequestManager* requests = ExhaustionRequestManager::Instance();
  if (!requests) return;
  requests->SingleExhaustionCleared.Add(this, &CombatHUDUI::OnSingleUnitExhaustionClearSuccess);
  requests->GroupExhaustionClearSuccess.Add(this, &CombatHUDUI::OnGroupExhaustionClearSuccess);
  requests->GroupExhaustionClearFailure.Add(this, &CombatHUDUI::OnGroupExhaustionClearFailure);
  requests->AllExhaustionCleared.Add(this, &CombatHUDUI::OnAllExhaustionCleared);
}

void CombatHUDUI::UnRegisterScoutingModeListeners() {
  if (!ExhaustionRequestManager::HasInstance()) return;
  ExhaustionRequestManager* requests = ExhaustionRequestManager::Instance();
  requests->SingleExhaustionCleared.Remove(this, &CombatHUDUI::OnSingleUnitExhaustionClearSuccess);
  requests->GroupExhaustionClearSuccess.Remove(this, &CombatHUDUI::OnGroupExhaustionClearSuccess);
  requests->GroupExhaustionClearFailure.Remove(this, &CombatHUDUI::OnGroupExhaustionClearFailure);
  requests->AllExhaustionCleared.Remove(this, &CombatHUDUI::OnAllExhaustionCleared);
}

void CombatHUDUI::OnSingleUnitExhaustionClearSuccess(int32_t a_unitTemplateID) {
  OnGroupExhaustionClearSuccess({a_unitTemplateID});
}

void CombatHUDUI::OnGroupExhaustionClearSuccess(const std::vector<int32_t>& a_unitTemplateIDs) {
  LoadingPopupUI::HideLoadingPopup();
  if (!m_battleSquadPanel) return;
  for (const Ref<BattleSquadEntry>& entry : m_battleSquadPanel->Entries()) {
    const CitizenData* unit = entry ? entry->GetCitizenData().Get() : nullptr;
    const auto& ids = a_unitTemplateIDs;
    if (unit && std::find(ids.begin(), ids.end(), unit->TemplateID()) != ids.end()) entry->SetRadiated(false);
  }
}

void CombatHUDUI::OnGroupExhaustionClearFailure(const std::vector<int32_t>& /*a_unitTemplateIDs*/) {
  LoadingPopupUI::HideLoadingPopup();
}

void CombatHUDUI::OnAllExhaustionCleared() {
  if (!m_battleSquadPanel) return;
  for (const Ref<BattleSquadEntry>& entry : m_battleSquadPanel->Entries()) {
    if (entry) entry->SetRadiated(false);
  }
}

}  // namespace qorv
