#include "ui/combat/CombatSummaryUI.h"

#include <algorithm>
#include <utility>

#include "analytics/events/QorvAnalytics.h"
#include "client/buildings/BuildingRenderBehavior.h"
#include "client/combat/UnitOffsetSettings.h"
#include "client/input/InputManager.h"
#include "client/sound/AnimationEventSoundBehavior.h"
#include "client/sound/AudioManager.h"
#include "client/sound/SoundGroup.h"
#include "client/town/TownClientManager.h"
#include "client/world/InWorld_POIName.h"
#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/MadlibBlock.h"
#include "services/friends/QorvUserManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/PendingCombatResult.h"
#include "simulation/combat/reports/BattleResultData.h"
#include "simulation/economy/crystals/CrystalInventory.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameDataContainer.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInfoData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/player/TownArmyList.h"
#include "simulation/ports/ClientPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingTemplate.h"
#include "simulation/world/MapPOIData.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/PvPData.h"
#include "simulation/world/SurvivalRewardManager.h"
#include "simulation/world/WorldMapManager.h"
#include "tutorial/TutorialManager.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/combat/DefeatTipsView.h"
#include "ui/combat/ReplayEndUI.h"
#include "ui/crystals/CrystalServices.h"
#include "ui/flow/FightSummary.h"
#include "ui/flow/InspectionScreens.h"
#include "ui/flow/OpenScreen.h"
#include "ui/flow/WonCrates.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/ranks/RankIconPanel.h"
#include "ui/ranks/RankRewardsRankEntry.h"
#include "ui/ranks/RankSettings.h"
#include "ui/safes/LootRewardInfo.h"
#include "ui/safes/MeteorModelData.h"
#include "ui/safes/MeteorRewardEntry.h"
#include "ui/safes/SafeModelSettings.h"

namespace qorv {

QORV_DESCRIBE(UnitAttachPointInfo) {
  QORV_FIELDS(m_attachPoint, m_radiationIconFX, m_radiationFogFX);
}

QORV_DESCRIBE(CombatSummaryHooks) {}

QORV_DESCRIBE(CombatSummaryUI) {
  type.Implements<IQorvUIFocus>();
  QORV_FIELDS(m_rootViewGO, m_animator, m_clickContinuePrompt, m_victoryTitleText, m_defeatTitleText, m_stars,
              m_unitPlatforms, m_attachPointInfos, m_unitAttachPointQuest, m_secondaryUnitAttachPointQuest,
              m_timeRemainingText, m_blackScreenObject, m_buttonsParentObject, m_bgAnimator, m_resultsAnimator,
              m_unitsAttachPointsAnimator, m_questUnitsAttachPointsAnimator, m_questPanelAnimator, m_rankAnimator,
              m_rewardsAnimator, m_rankUpUnitsAnimator, m_playerELOObj, m_playerELOText, m_playerELOChangeText,
              m_newRankText, ELOIncreaseColor, ELODecreaseColor, m_retryButtonGO, m_tokenGoldRewardValueText,
              m_safeCardImage, m_safeNameText, m_noRewardText, m_questDescriptionText, m_retryQuestButton,
              m_rankIconView, m_rankUnits, m_waitTimeToCelebrateRankUp, m_waitTimeToCelebrate,
              m_waitTimeBetweenCelebrates, m_eloScaleTime, m_waitToShowEloTime, m_animationSound,
              m_questVictoryIntroSound, m_questDefeatIntroSound, m_victoryIntroSound, m_defeatIntroSound,
              m_starRevealedSound, m_eloGainRevealedSound, m_eloLossRevealedSound, m_safeDropSound, m_safeModelData,
              m_scaleableSafeNode, m_safeNode, m_doorNode, m_lockNode, m_meteorData, m_meteorNodeA, m_meteorNodeB,
              m_meteorNodeC, m_meteorNodeD, m_safeSlotsFullText, m_skunkUnitTID, m_skunkAnchorPoint, m_skunkTriggerName,
              m_cannotCollectTID, m_cannotCollectAnchorPoint);
  QORV_METHODS(ClickContinueBtn, ClickSafeButton, ClickRetryButton, AllowClickToContinue, HideUI, HideUnitAttachPoints);
  type.Method("Animator_InitAnimators", &Self::Animator_InitAnimators).With(New<AwaitedCall>());
  type.Method("Animator_ShowResults", &Self::Animator_ShowResults).With(New<AwaitedCall>());
  QORV_METHODS(Animator_ShowUnits, Animation_HideUnits, Animator_AnimateUnits, Animation_ShowRank, Animation_HideRank,
               ShowRankChange, ShowELO, ScaleUpEloCR, PlayELOGainSound, PlayELOLossSound, PlayStarRevealedSound,
               Animation_PlayIntroSound, Animation_PlaySafeDropSound, Animation_ShowPvEReward, Animation_ShowQuestSafe);
  type.Method("Animation_ShowTapToContinue", &Self::Animation_ShowTapToContinue).With(New<AwaitedCall>());
  QORV_METHODS(Animator_TriggerRadiatedBackgrond, Animator_TriggerRadiationIcons, Animator_TriggerGooFog,
               Animation_ApplyGooTintToUnits);
}

LogSubSystem& CombatSummaryUI::SubSys = LogSubSystem::Create("CombatSummaryUI", LogLevel::All);

static Ref<LocalizationText> Text(const char* a_key) {
  return New<LocalizationText>("Combat", a_key);
}

CombatSummaryUI::CombatSummaryUI()
    : m_pveSuccessText(Text("Victory_Label_PvEScreen")),
      m_pvpSucessText(Text("Victory_Label_PvPScreen")),
      m_pveFailText(Text("Defeat_Label_PvEScreen")),
      m_pvpFailText(Text("Defeat_Label_PvPScreen")),
      m_noSafeRewardText(Text("Defeat_Label_NoRewardSafe")),
      m_noMeteorsRewardText(Text("Defeat_Label_NoRewardMeteors")),
      m_noCratesRewardText(Text("Defeat_Label_NoRewardCrates")),
      m_noRewardsText(Text("NoReward")) {}
CombatSummaryUI::~CombatSummaryUI() = default;

static void ShowNumber(const Ref<Label>& a_label, LocalizationText* a_text, int32_t a_number) {
  const auto block = New<MadlibBlock>();
  block->AddArg("NUM", a_number);
  UIUtils::SetText(a_label, a_text, block);
}

// --- Content ---

void CombatSummaryUI::InitDisplay(const CombatCompletionState& a_state, CombatMode a_mode, TownArmyList* a_army,
                                  PvPData* a_startingRank, BattleResultPvP* a_result) {
  if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) bar->SetHiddenForCombat(false);
  const QuestTemplate* quest = Current::CombatQuest();
  m_isQuest = quest && !quest->m_skipIntroPanel;
  m_startingRank = a_startingRank;
  m_rankChange = a_result;
  m_locksmithWasFull = a_state.LocksmithFull;
  m_isVictory = a_state.Win;
  m_isUndelivered = a_state.IsUndelivered;
  m_combatType = a_mode;
  if (m_noRewardText) m_noRewardText->SetText("");
  SetWhenReady(m_bgAnimator, "isVictory", m_isVictory);

  const bool isRankUp = InitRankPanel();
  SendSnapshot();
  InitRatingTexts();
  m_showGoldAfterExit = !m_isQuest && m_combatType == CombatMode::SUPPLYRUN;
  if (m_showGoldAfterExit) {
    UIUtils::SetMadlibArgs(m_tokenGoldRewardValueText, "NUM", m_postCombatGoldReward, true);
    if (WonCrates* crates = Screens::Crates()) crates->SetSafeViewForNoGold();
  }
  InitTitle(a_army);
  if (a_army) SetAttackingUnitModels(*a_army);
  if (m_isVictory) Start(CelebrateCR(isRankUp));
  UIUtils::SetActive(m_buttonsParentObject, false);
  InitForMode(a_state);
  if (m_isQuest && a_army) InitQuestPanel(*a_army);
  WarnOfFullInventory(a_state);
  if (!m_isVictory) InstanceSkunk();
  if (InputManager* input = InputManager::Instance()) input->GiveFocus(this);
}

bool CombatSummaryUI::InitRankPanel() {
  m_hasRankUpdate = m_rankChange && m_rankChange->m_attackerVPChange != 0 && m_rankChange->m_newRankData;
  UIUtils::SetActive(m_rankAnimator, m_hasRankUpdate);
  if (m_hasRankUpdate) {
    const int32_t gained = m_rankChange->m_attackerVPChange;
    const bool isOtherBand = m_rankChange->m_bandChanged && m_startingRank &&
                             m_startingRank->CurrentBandID() != m_rankChange->m_newRankData->CurrentBandID();
    m_showNewRankUnits = isOtherBand && gained > 0;
    SetWhenReady(m_rankAnimator, !isOtherBand ? "pipChange" : gained > 0 ? "rankUp" : "rankDown");
    if (m_rankIconView && m_startingRank) m_rankIconView->Init(*m_startingRank, RewardBand());
    if (m_rankUnits && m_showNewRankUnits) {
      UIUtils::SetActive(m_rankUpUnitsAnimator, true);
      m_rankUnits->RefreshView(m_rankChange->m_newRankData->CurrentBandID(), nullptr, true);
    }
    m_getPvPDataRequest = New<ServerActionManager::PendingVTSRequestContainer>(
        "PlayerDataStore/GetPvPData",
        [this](const QVServiceClient::ServiceResponse* a_response) { OnGetPvPData(a_response); }, nullptr);
    m_getPvPDataRequest->Send({{"ID", QorvUserManager::LocalPlayerHandleID()}});
  }
  UIUtils::SetActive(m_rankUpUnitsAnimator, m_showNewRankUnits);
  return m_showNewRankUnits;
}

Enums::SURVIVALREWARDBAND CombatSummaryUI::RewardBand() const {
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->PvP) return Enums::SURVIVALREWARDBAND::NONE;
  return SurvivalRewardManager::Get().GetSurvivalRewardBand(player->PvP->TotalStarAvg());
}

void CombatSummaryUI::OnGetPvPData(const QVServiceClient::ServiceResponse* a_response) {
  PlayerData* player = PlayerData::Current();
  const Ref<PvPData> data = a_response && a_response->StatusCode == 0 ? a_response->Get<Ref<PvPData>>() : nullptr;
  if (!data || !player) return;
  player->SetNewPvPRankData(data);
  if (m_rankIconView && m_rankChange && !m_rankChange->m_bandChanged) m_rankIconView->SetBand(RewardBand());
}

void CombatSummaryUI::SendSnapshot() const {
  const PlayerData* player = PlayerData::Current();
  if (!player || !player->Info || !player->PvP) return;
  const PvPData& rank = m_hasRankUpdate ? *m_rankChange->m_newRankData : *player->PvP;
  const auto balance = [&](Enums::RTYPE a_type) { return player->Info->GetResourceBalance(a_type); };
  constexpr int32_t c_afterCombat = 1;
  QorvAnalytics::ArsenalSnapshot(c_afterCombat, balance(Enums::RTYPE::GOLD), balance(Enums::RTYPE::TP),
                                 balance(Enums::RTYPE::DUST), Current::Player()->TownLevel(), rank.CurrentBandID(),
                                 rank.Shared->ELO);
}

void CombatSummaryUI::InitRatingTexts() {
  const LocSettings& texts = LocSettings::Current();
  const PlayerData* player = PlayerData::Current();
  if (!m_rankChange) {
    UIUtils::SetText(m_playerELOText, texts.Nothing());
    UIUtils::SetText(m_playerELOChangeText, texts.Nothing());
    return;
  }
  int32_t change = m_rankChange->m_attackerELOChange;
  if (m_rankChange->m_bandChanged && m_rankChange->m_newRankData && m_startingRank) {
    const int32_t ofBand = GameSettings::Ranks().EloAmountRankMultiplier();
    const bool isHigher = m_rankChange->m_newRankData->CurrentBandID() > m_startingRank->CurrentBandID();
    change += isHigher ? ofBand : -ofBand;
    UIUtils::SetActive(m_newRankText, isHigher);
    ShowNumber(m_newRankText, New<LocalizationText>("Combat", "ForNewRank").Get(), ofBand);
  }
  ShowNumber(m_playerELOChangeText, change > 0 ? texts.PlusGenericNumber() : texts.GenericNumber(), change);
  if (m_playerELOChangeText) m_playerELOChangeText->SetColor(Color(change < 0 ? ELODecreaseColor : ELOIncreaseColor));
  if (player && player->PvP) UIUtils::SetMadlibArgs(m_playerELOText, "NUM", player->PvP->DisplayELO(), true);
}

void CombatSummaryUI::InitTitle(const TownArmyList* a_army) {
  const bool isPvP = m_combatType == CombatMode::PVP_ATTACKER;
  if (m_isVictory) {
    UIUtils::SetText(m_victoryTitleText, isPvP ? m_pvpSucessText : m_pveSuccessText);
    return;
  }
  UIUtils::SetText(m_defeatTitleText, isPvP ? m_pvpFailText : m_pveFailText);
  if (!m_noRewardText) return;
  const CombatManager* combat = Current::Combat();
  const bool wasQuest = combat && combat->LastCombatLocationType() == Location::LOCATIONTYPE::QUEST;
  if (isPvP) {
    UIUtils::SetText(m_noRewardText, m_noSafeRewardText);
  } else if (dynamic_cast<const TownArmyExhaustionList*>(a_army)) {
    UIUtils::SetText(m_noRewardText, m_noMeteorsRewardText);
  } else if (wasQuest) {
    m_noRewardText->SetText("");
  } else if (m_combatType == CombatMode::SUPPLYRUN) {
    UIUtils::SetText(m_noRewardText, m_noCratesRewardText);
  }
}

// Returns false if a tutorial has stopped the clock of the fight.
static bool HadTimeLimit() {
  const CombatManager* combat = Current::Combat();
  return !combat || combat->RemainingCombatTicks <= CombatManager::TOTAL_COMBAT_TIME() * 30;
}

void CombatSummaryUI::InitForMode(const CombatCompletionState& a_state) {
  const bool showsRating = m_combatType == CombatMode::REPLAY || m_combatType == CombatMode::PVP_ATTACKER;
  const bool isRun = m_combatType == CombatMode::SUPPLYRUN || m_combatType == CombatMode::TUTORIAL;
  ShowELO(showsRating);
  const bool hasRetry = m_combatType == CombatMode::SUPPLYRUN || m_combatType == CombatMode::OWN_TOWN;
  UIUtils::SetActive(m_retryButtonGO, !m_isVictory && hasRetry);
  for (size_t i = 0; i < m_stars.size(); ++i) {
    UIUtils::SetActive(m_stars[i], static_cast<int32_t>(i) < a_state.StarCount);
  }
  LocSettings::Current().FormatWithCombatTime(m_timeRemainingText, TimeSpan::FromSeconds(a_state.Time));
  if (m_timeRemainingText) UIUtils::SetActive(m_timeRemainingText->Owner().Parent(), HadTimeLimit());
  if (isRun) UIUtils::SetActive(m_clickContinuePrompt, m_isVictory);
  if (m_combatType != CombatMode::REPLAY) SetupRewards(a_state.Rewards.Get());
}

void CombatSummaryUI::InitQuestPanel(const TownArmyList& a_army) {
  const PlayerData* player = PlayerData::Current();
  const CitizenData* citizen = player && player->Town && a_army.NumSeats() > 0
                                   ? player->Town->GetCitizenDataByID(a_army.GetOccupant(0))
                                   : nullptr;
  if (const QuestTemplate* quest = citizen ? QuestManager::Get().GetQuestTemplate(citizen->CurrentQuestID) : nullptr) {
    UIUtils::SetText(m_questDescriptionText, citizen->QuestCompleted() ? quest->EndText : quest->StartText);
    using enum QuestTemplate::QuestRewardType;
    const bool isSafe = quest->RewardType == CRATE || quest->RewardType == SAFE;
    if (const Ref<SafeTemplate> safe = isSafe ? SafeManager::Get().GetSafeTemplate(quest->Reward) : nullptr) {
      ShowSafe(*safe);
    }
  }
  UIUtils::SetActive(m_clickContinuePrompt, false);
  UIUtils::SetActive(m_retryQuestButton, !m_isVictory);
  Start(KeepDescriptionInPlaceCR());
}

// Prevents the layout from moving the text while the panel appears.
Routine CombatSummaryUI::KeepDescriptionInPlaceCR() {
  constexpr double c_seconds = 1;
  const double end = Clock::Game() + c_seconds;
  while (Clock::Game() < end) {
    if (m_questDescriptionText) m_questDescriptionText->Place().SetAt({0, 0});
    co_await NextFrame();
  }
}

void CombatSummaryUI::WarnOfFullInventory(const CombatCompletionState& a_state) const {
  const CrystalInventory* crystals = CrystalServices::Inventory();
  const CrystalInventoryDataManager* data = CrystalInventoryDataManager::Instance();
  if (m_combatType != CombatMode::SUPPLYRUN || !a_state.MapData || !crystals || crystals->IsCrystalSlotAvalible() ||
      !a_state.MapData->CanGiveCrystal() || !data || !data->Manifest) {
    return;
  }
  QorvPlatformMessageBox::QorvOK(data->Manifest->InventoryFullMessage);
}

void CombatSummaryUI::SetWhenReady(const Ref<Animator>& a_animator, const char* a_parameter, bool a_value) {
  if (!a_animator) return;
  if (a_animator->Ready()) {
    a_animator->Set(a_parameter, a_value);
  } else {
    Start(SetWhenReadyCR(a_animator, a_parameter, a_value));
  }
}
Routine CombatSummaryUI::SetWhenReadyCR(Ref<Animator> a_animator, std::string a_parameter, bool a_value) {
  co_await While([&] { return a_animator && !a_animator->Ready(); });
  if (a_animator) a_animator->Set(a_parameter, a_value);
}

// --- Leaving ---

void CombatSummaryUI::HideUI(bool a_showBlackScreen) {
  UIUtils::SetActive(m_rootViewGO, false);
  UIUtils::SetActive(m_blackScreenObject, a_showBlackScreen);
}

bool CombatSummaryUI::IsActive() const {
  return m_rootViewGO && m_rootViewGO->Shown();
}
bool CombatSummaryUI::IsBGAnimatorStateActive(const std::string& a_state) const {
  return m_bgAnimator && m_bgAnimator->State().Is(a_state);
}

void CombatSummaryUI::ClickContinueBtn() {
  if (!m_allowClickToContinue || m_meteorPreload.Running()) return;
  if (m_rankAnimator && m_rankAnimator->Owner().Active() && DismissRankPanel()) return;
  ProcessRewardState();
}

bool CombatSummaryUI::DismissRankPanel() {
  if (m_rankIconView && m_rankChange && m_rankChange->m_newRankData) {
    m_rankIconView->Init(*m_rankChange->m_newRankData, RewardBand());
  }
  if (m_rankDismissed) return false;
  if (m_showNewRankUnits && m_rankUpUnitsAnimator) {
    SetWhenReady(m_unitsAttachPointsAnimator, "show", false);
    SetWhenReady(m_rankUpUnitsAnimator, "show");
    SetWhenReady(m_rankAnimator, "newUnits");
    m_showNewRankUnits = false;
    return true;
  }
  const bool hasGold = m_postCombatGoldReward > 0;
  const bool hasWon = m_rankChange && m_rankChange->m_rewards && !m_rankChange->m_rewards->Rewards.empty();
  const bool hasReward = !m_rankChange || hasWon || (m_hasSafeReward && m_combatType == CombatMode::TUTORIAL);
  const bool isShown = !m_locksmithWasFull || m_isRadiated || m_showGoldAfterExit || hasGold || m_showNoReward;
  if (!hasReward || !isShown) return false;
  m_rankDismissed = true;
  SetWhenReady(m_unitsAttachPointsAnimator, "show");
  SetWhenReady(m_rankAnimator, "show", false);
  SetWhenReady(m_rankUpUnitsAnimator, "show", false);
  SetWhenReady(m_rewardsAnimator, "hasGold", hasGold);
  SetWhenReady(m_rewardsAnimator, m_showCannotCollect           ? "showCannotCollect"
                                  : m_isRadiated                ? "showMeteor"
                                  : m_showNoReward              ? "showNoReward"
                                  : hasGold && !m_hasSafeReward ? "showGold"
                                                                : "showSafe");
  return true;
}

void CombatSummaryUI::ProcessRewardState() {
  WonCrates* crates = Screens::Crates();
  if (m_rewardInfos.empty() || !crates) return ExitScreen(false);
  // Clears the member, because this function is called again when the rewards have been opened.
  const std::vector<Ref<LootRewardInfo>> infos = std::exchange(m_rewardInfos, {});
  const Ref<CombatSummaryUI> self = this;
  UIUtils::SetActive(m_rootViewGO, false);
  const bool isMeteor = crates->OpenCrate(&infos, m_rewardType, [self] {
    if (self) self->ProcessRewardState();
  });
  if (self) UIUtils::SetActive(m_blackScreenObject, !isMeteor);
}

void CombatSummaryUI::ClickRetryButton() {
  ExitScreen(true);
}

void CombatSummaryUI::ClickSafeButton() {
  ClickContinueBtn();
  if (!m_hasSafeReward) return;
  const PlayerInstance* player = Current::Player();
  const BuildingInstance* locksmith =
      player && player->Town ? player->Town->GetBuildingByIdentifier(BuildingTemplate::LOCKSMITH_IDENTIFIER) : nullptr;
  if (InspectionScreens* inspection = locksmith ? Screens::Inspection() : nullptr) {
    inspection->ShowInspectionPanelAsBuildings(BuildingRenderBehavior::Of(locksmith));
  }
}

void CombatSummaryUI::ExitScreen(bool a_isRetry) {
  const CombatManager* combat = Current::Combat();
  const int32_t point = m_showGoldAfterExit && combat ? combat->LastCombatLocationPOITemplateID() : -1;
  if (m_showGoldAfterExit && m_postCombatGoldReward > 0) {
    InWorld_POIName::m_idOfPoiWResourcesToGain = point;
    InWorld_POIName::m_amountOfPoiGold = m_postCombatGoldReward;
    if (WorldRegionTownNameHUDUI* bar = Screens::TopBar()) {
      bar->CacheAndPrefillResourceShowerObject(Enums::RTYPE::GOLD, false, Enums::RARITY::NONE);
    }
  }
  const MapPOITemplate* kind = WorldMapManager::Get().GetPOITemplate(point);
  if (kind && kind->IsPeriodicPOI()) InWorld_POIName::StreamFromMiddle();
  FightSummary* summary = Screens::Summary();
  if (!summary) return;
  if (a_isRetry) LoadingScreen::Hide();
  if (Owner().Shown() && !a_isRetry) {
    Start(LeaveWhenLoadingScreenIsShownCR(a_isRetry));
  } else {
    Leave(a_isRetry);
  }
  summary->CloseWonLostDisplays(a_isRetry, m_combatType);
}

Routine CombatSummaryUI::LeaveWhenLoadingScreenIsShownCR(bool a_isRetry) {
  co_await Through(LoadingScreen::WaitUntilShownCR());
  Leave(a_isRetry);
}

void CombatSummaryUI::Leave(bool a_isRetry) {
  m_heldBars = {};
  if (WonCrates* crates = Screens::Crates()) crates->KillSafeView();
  if (ShouldShowDefeatTips(a_isRetry)) OpenScreen<DefeatTipsView>(&QorvUISettings::DefeatTipsTID);
  CloseUI();
}

bool CombatSummaryUI::ShouldShowDefeatTips(bool a_isRetry) const {
  const PlayerInstance* player = Current::Player();
  const CombatManager* combat = Current::Combat();
  const TownClientManager* town = TownClientManager::Instance();
  if (a_isRetry || m_isVictory || !player || !town) return false;
  if (!TutorialManager::IsTrained()) return false;
  if (combat && combat->CurrentStage == CombatManager::Stage::PreCombat) return false;
  return player->TownLevel() <= std::min(GameSettings::Game().m_maxLevelShowTips, town->MaxLevelForDefeatTips());
}

// The object is only destroyed at the end of the frame, so the defeat tips can still be opened in this one.
void CombatSummaryUI::CloseUI() {
  Destroy(&Owner());
}

void CombatSummaryUI::CloseUI(bool a_force) {
  if (!a_force) ClickContinueBtn();
}

void CombatSummaryUI::OnDisabled() {
  if (m_animationSound && AudioManager::HasInstance()) m_animationSound->StopAll();  // fades out the tune
  ReturnUnits();
}

void CombatSummaryUI::WhenDestroyed() {
  if (InputManager* input = InputManager::Instance()) input->UIClosed(this);
  m_heldBars = {};
  if (m_getPvPDataRequest) m_getPvPDataRequest->Cleanup();
  if (m_skunkInstance) Destroy(&m_skunkInstance->Owner());
  Destroy(m_cannotCollectInstance.Get());
  OnDestroyed.Raise();
}

// --- Called by the animation clips ---

void CombatSummaryUI::Animator_InitAnimators() {
  const bool hasPanel = m_rewardsAnimator && m_rewardsAnimator->Owner().Active();
  SetWhenReady(m_animator, "hasRankUpdate", m_hasRankUpdate);
  SetWhenReady(m_animator, "hasQuestReward", m_isQuest && hasPanel);
  SetWhenReady(m_animator, "hasPvEReward", m_showNoReward || (!m_hasRankUpdate && hasPanel));
  UIUtils::SetActive(m_rankAnimator, m_hasRankUpdate);
  UIUtils::SetActive(m_rankUpUnitsAnimator, m_showNewRankUnits);
  UIUtils::SetActive(m_resultsAnimator, true);
  UIUtils::SetActive(m_unitsAttachPointsAnimator, !m_isQuest);
  UIUtils::SetActive(m_questUnitsAttachPointsAnimator, m_isQuest);
  UIUtils::SetActive(m_questPanelAnimator, m_isQuest);
}

void CombatSummaryUI::Animator_ShowResults() {
  SetWhenReady(m_resultsAnimator, "isVictory", m_isVictory);
  SetWhenReady(m_resultsAnimator, "isQuest", m_isQuest);
  SetWhenReady(m_resultsAnimator, "show");
  if (!m_isQuest) return;
  SetWhenReady(m_questPanelAnimator, "isVictory", m_isVictory);
  SetWhenReady(m_questPanelAnimator, "show");
}

void CombatSummaryUI::Animator_ShowUnits() {
  m_unitAnimator = m_isQuest ? m_questUnitsAttachPointsAnimator : m_unitsAttachPointsAnimator;
  SetWhenReady(m_unitAnimator, "isVictory", m_isVictory);
  SetWhenReady(m_unitAnimator, "show");
}
void CombatSummaryUI::Animation_HideUnits() {
  SetWhenReady(m_unitAnimator, "show", false);
}

void CombatSummaryUI::Animation_ShowRank() {
  SetWhenReady(m_rankAnimator, "show");
}
void CombatSummaryUI::Animation_HideRank() {
  SetWhenReady(m_rankAnimator, "show", false);
}
void CombatSummaryUI::ShowRankChange() {
  const int32_t change = m_rankChange ? m_rankChange->m_attackerVPChange : 0;
  if (m_showNewRankUnits && m_animationSound) m_animationSound->TriggerAudioEvent("NewRank");
  if (!m_rankIconView || change == 0) return;
  if (change > 0) {
    m_rankIconView->AnimateInVictoryPoint(m_rankChange->m_newRankData, RewardBand());
  } else {
    m_rankIconView->AnimateOutVictoryPoint(m_rankChange->m_newRankData, RewardBand());
  }
}

void CombatSummaryUI::ShowELO(bool a_shows) {
  UIUtils::SetActive(m_playerELOObj, a_shows);
}

Routine CombatSummaryUI::ScaleUpEloCR() {
  if (!m_playerELOObj) co_return;
  m_playerELOObj->SetLocalScale({0, 0, 0});
  co_await Seconds(m_waitToShowEloTime);
  for (float time = Clock::Step(); time <= m_eloScaleTime && m_playerELOObj; time += Clock::Step()) {
    const float scale = time / m_eloScaleTime;
    m_playerELOObj->SetLocalScale({scale, scale, 1});
    co_await NextFrame();
  }
  if (m_playerELOObj) m_playerELOObj->SetLocalScale(Vector3::One);
}

static void Play(const Ref<SpecificSoundGroup>& a_sound) {
  if (a_sound) a_sound->Play();
}
void CombatSummaryUI::PlayELOGainSound() {
  if (m_playerELOObj && m_playerELOObj->Shown()) Play(m_eloGainRevealedSound);
}
void CombatSummaryUI::PlayELOLossSound() {
  if (m_playerELOObj && m_playerELOObj->Shown()) Play(m_eloLossRevealedSound);
}
void CombatSummaryUI::PlayStarRevealedSound(int32_t a_starNum) {
  const auto star = static_cast<size_t>(a_starNum - 1);
  if (star < m_stars.size() && m_stars[star] && m_stars[star]->Active()) Play(m_starRevealedSound);
}
void CombatSummaryUI::Animation_PlaySafeDropSound() {
  Play(m_safeDropSound);
}
void CombatSummaryUI::Animation_PlayIntroSound() {
  if (!m_animationSound) return;
  const std::string& won = m_isQuest ? m_questVictoryIntroSound : m_victoryIntroSound;
  const std::string& lost = m_isQuest ? m_questDefeatIntroSound : m_defeatIntroSound;
  m_animationSound->TriggerAudioEvent(m_isVictory ? won : lost);
}

void CombatSummaryUI::Animation_ShowTapToContinue() {
  UIUtils::SetActive(m_buttonsParentObject, !m_isVictory && !m_isQuest && m_combatType == CombatMode::SUPPLYRUN);
  AllowClickToContinue(true);
  if (m_clickContinuePrompt) m_clickContinuePrompt->Show();
}

void CombatSummaryUI::Animator_TriggerRadiatedBackgrond() {
  SetWhenReady(m_bgAnimator, "isRadiated");
}

}  // namespace qorv
