#include "ui/town/TownLevelUpDetailsUI.h"

#include <algorithm>

#include "client/input/InputManager.h"
#include "client/sound/SoundGroup.h"
#include "client/start/QorvSimClient.h"
#include "engine/animation/Animator.h"
#include "engine/screen/Button.h"
#include "engine/screen/CellLayout.h"
#include "engine/screen/Effects.h"
#include "engine/screen/FitToContent.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizedText.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/SystemStatus.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/MapPOITemplate.h"
#include "simulation/world/WorldMapManager.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIRenderTextureCamera.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/flow/BuildingPanels.h"
#include "ui/hud/MoveToTargetController.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/hud/TownNameAndLevel.h"
#include "ui/hud/WorldRegionTownNameHUDUI.h"
#include "ui/town/LevelGains.h"
#include "ui/town/TownEditEntry.h"
#include "ui/town/TownEditHUDUI.h"
#include "ui/widgets/MoveToPopup.h"

namespace qorv {

QORV_DESCRIBE(TownLevelUpDetailsUI) {
  type.Namespace("QorvSim.Client.UI");
  type.Implements<IQorvUIFocus>();
  QORV_FIELDS(m_animator, m_continueButton, m_DidiText, m_DidiHLG, m_DidiSpeechBubbleRect, m_DidiCSF, m_LevelValue,
              m_rewardGrid, m_subSixTileGridSize, m_subSixTileGridSpacing, m_sixTileGridSize, m_sixTileGridSpacing,
              m_sevenTileGridSize, m_sevenTileGridSpacing, m_tokenTemplateGO, m_newTownsRewardGO, m_newTownsRewardText,
              m_accessToGuildRewardGO, m_accessToCloseFriendsRewardGO, m_safeRewardGO, m_safeIcon, m_safeName,
              m_rewardAnchorPositions, m_didiLines, m_didiLinesAudio, m_fullSequence);
  QORV_METHODS(OnContinueClicked, OnExitComplete);
#define QORV_CALL(Name) type.Method(#Name, &Self::Name)
  QORV_CALL(Animator_CollectSafeReward);
  QORV_CALL(Animator_TriggerDidiVO);
  QORV_CALL(Animator_ShowArsenalButton);
  QORV_CALL(Animator_HideArsenalButton);
  QORV_CALL(Animator_ShowGuildButton);
  QORV_CALL(Animator_TriggerGuildButtonPulse);
  QORV_CALL(Animator_HideGuildButton);
  QORV_CALL(Animator_ShowBuildButton);
  QORV_CALL(Animator_TriggerBuildButtonPulse);
  QORV_CALL(Animator_HideBuildButton);
  QORV_CALL(Animator_ShowMapButton);
  QORV_CALL(Animator_TriggerMapButtonPulse);
  QORV_CALL(Animator_HideMapButton);
#undef QORV_CALL
}

namespace {

constexpr float c_widestSpeech = 685;
constexpr float c_widestBubble = 750;
constexpr int32_t c_firstLevelWithLine = 2;
constexpr float c_longestWaitForSafe = 8;

int32_t PlayerLevel() {
  const PlayerData* player = PlayerData::Current();
  return player ? player->Town->XP->Level() : 1;
}

// The lists start at level 2. Returns null if the list has no entry for the level.
template <class T>
Ref<T> LineOf(const std::vector<Ref<T>>& a_lines, int32_t a_level) {
  const int32_t index = a_level - c_firstLevelWithLine;
  return index >= 0 && index < static_cast<int32_t>(a_lines.size()) ? a_lines[static_cast<size_t>(index)] : nullptr;
}

int32_t NewTownsAt(int32_t a_level) {
  const auto& manifest = WorldMapManager::Get().m_poiManifest;
  if (!manifest) return 0;
  return static_cast<int32_t>(std::ranges::count_if(manifest->POITemplates, [&](const auto& a_point) {
    return !a_point->IsPeriodicPOI() && a_point->m_unlockPlayerLevel == a_level;
  }));
}

bool IsShown(const Ref<SceneObject>& a_tile) {
  return a_tile && a_tile->Active();
}

// The FadeGroup is required for showing the button above this screen.
FadeGroup* GroupOf(const Ref<Button>& a_button) {
  return a_button ? a_button->Owner().GetOrAdd<FadeGroup>() : nullptr;
}
void Lift(const Ref<Button>& (TownHUDUI::*a_button)() const, bool a_up) {
  const TownHUDUI* town = Screens::TownHUD();
  FadeGroup* group = town ? GroupOf((town->*a_button)()) : nullptr;
  if (!group) return;
  if (a_up) {
    MoveToPopup::Popup(group, 2, true, false);
  } else {
    MoveToPopup::Remove(group, true);
  }
}
void Pulse(const Ref<Button>& (TownHUDUI::*a_button)() const) {
  const TownHUDUI* town = Screens::TownHUD();
  if (town && (town->*a_button)()) UIUtils::SetTrigger((town->*a_button)()->Get<Animator>(), "Pulse");
}

}  // namespace

TownLevelUpDetailsUI::TownLevelUpDetailsUI() = default;
TownLevelUpDetailsUI::~TownLevelUpDetailsUI() = default;

// --- Content ---

void TownLevelUpDetailsUI::OnCreated() {
  if (UIRenderTextureCamera* stage = UIRenderTextureCamera::Instance()) stage->ShowDidi(true, 0, true, false);
  if (!m_fullSequence) UIUtils::SetEnabled(m_rewardGrid, false);
  const int32_t level = PlayerLevel();
  if (m_LevelValue) m_LevelValue->SetText(std::to_string(level));
  if (m_DidiText) {
    const Ref<LocalizationText> line = LineOf(m_didiLines, level);
    m_DidiText->SetText(line ? line->ToString() : "");
    UIUtils::SetActive(m_DidiSpeechBubbleRect, line != nullptr);
  }
  const TownDataTemplate* data = TownDataManager::Get().FindTownData(level);
  if (data) AddTokens(*data);
  UIUtils::SetActive(m_tokenTemplateGO, false);
  AddGains(level);
  ShowSafe(data ? data->m_awardedSafeID : 0);
  if (m_fullSequence) FitGrid();
}

void TownLevelUpDetailsUI::AddTokens(const TownDataTemplate& a_level) {
  for (const int32_t id : a_level.m_citizensAdded) {
    const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(id);
    if (unit) AddToken(unit->GetIcon(), unit->DisplayName(), unit->Rarity);
  }
  for (const int32_t id : a_level.m_towersAdded) {
    const Ref<TowerDataTemplate> tower = BuildingManager::Get().FindTowerData(id);
    if (tower) AddToken(tower->GetInspectionIcon(), tower->DisplayName, tower->m_rarity);
  }
}

void TownLevelUpDetailsUI::AddToken(int32_t a_icon, const Ref<LocalizationText>& a_name, Enums::RARITY a_rarity) {
  if (!m_tokenTemplateGO) return;
  SceneObject& tile = *SceneObject::Clone(*m_tokenTemplateGO, m_tokenTemplateGO->Parent());
  tile.SetActive(true);
  tile.SetOrder(m_tileCount);
  SpriteDisplayData::UpdateImage(tile.Get<Picture>(), GameSettings::Tokens().GetShopBackground(a_rarity));
  const SceneObject* icon = tile.FindChild("Icon");
  SpriteDisplayData::UpdateImage(icon ? icon->GetInChildren<Picture>(true) : nullptr, a_icon);
  UIUtils::SetMadlibArgs(tile.GetInChildren<LocalizedText>(true), "UNIT", Value(a_name ? a_name->ToString() : ""),
                         true);
  TiltTile(tile);
  PlaceTile(tile);
}

void TownLevelUpDetailsUI::PlaceTile(SceneObject& a_tile) {
  const int32_t last = std::min(4, static_cast<int32_t>(m_rewardAnchorPositions.size()) - 1);
  if (last >= 0 && a_tile.Rect()) {
    a_tile.Rect()->SetAt(m_rewardAnchorPositions[static_cast<size_t>(std::min(last, m_tileCount))]);
  }
  ++m_tileCount;
}

void TownLevelUpDetailsUI::AddGains(int32_t a_level) {
  const auto add = [this](const Ref<SceneObject>& a_tile, const Ref<LocalizedText>& a_text, int32_t a_number) {
    if (ShowTile(a_tile, a_text, a_number)) PlaceTile(*a_tile);
  };
  const LevelGains gains = LevelGains::Between(a_level - 1, a_level);
  add(m_towersRewardGO, m_towersRewardText, gains.towerSlots);
  add(m_wallsRewardGO, m_wallsRewardText, gains.wallPieces);
  add(m_obstaclesRewardGO, m_obstaclesRewardText, gains.buildings);
  add(m_obstacleHealthRewardGO, m_obstacleHealthRewardText, gains.buildingHealth);
  const PlayerData* player = PlayerData::Current();
  const bool hasGuild = m_fullSequence && a_level == QorvSimClient::Get().GuildConfig->JoinGuildMinPlayerLevel();
  const bool hasFriends =
      m_fullSequence && player && player->SystemStatus && a_level == player->SystemStatus->m_closeFriendsAvailableLvl;
  add(m_accessToGuildRewardGO, nullptr, hasGuild ? 1 : 0);
  add(m_accessToCloseFriendsRewardGO, nullptr, hasFriends ? 1 : 0);
  add(m_newTownsRewardGO, m_newTownsRewardText, m_fullSequence ? NewTownsAt(a_level) : 0);
  add(m_towerZonesRewardGO, m_towerZonesRewardText, gains.towerZones);
  add(m_towerPointsRewardGO, m_towerPointsRewardText, gains.towerPoints);
  add(m_contructionPointsRewardGO, m_contructionPointsRewardText, gains.constructionPoints);
}

void TownLevelUpDetailsUI::ShowSafe(int32_t a_safeID) {
  UIUtils::SetActive(m_safeRewardGO, a_safeID > 0);
  m_safeRewarded = a_safeID > 0 ? SafeManager::Find(a_safeID) : nullptr;
  if (!m_safeRewarded) return;
  SpriteDisplayData::UpdateImage(m_safeIcon, m_safeRewarded->GetIcon());
  UIUtils::SetText(m_safeName, m_safeRewarded->DisplayName);
}

void TownLevelUpDetailsUI::FitGrid() {
  if (m_rewardGrid) {
    m_rewardGrid->SetCellSize(m_tileCount == 7   ? m_sevenTileGridSize
                              : m_tileCount == 6 ? m_sixTileGridSize
                                                 : m_subSixTileGridSize);
    m_rewardGrid->SetSpacing(m_tileCount == 7   ? m_sevenTileGridSpacing
                             : m_tileCount == 6 ? m_sixTileGridSpacing
                                                : m_subSixTileGridSpacing);
  }
  if (IsShown(m_towersRewardGO) || IsShown(m_obstaclesRewardGO) || IsShown(m_obstacleHealthRewardGO) ||
      IsShown(m_newTownsRewardGO) || IsShown(m_towerZonesRewardGO) || IsShown(m_towerPointsRewardGO) ||
      IsShown(m_contructionPointsRewardGO)) {
    OpenEditorBeneath();
  }
}

// Opens the editor invisibly. ShowEditor makes it visible when the player continues or this screen closes.
void TownLevelUpDetailsUI::OpenEditorBeneath() {
  BuildingPanels* panels = Screens::Buildings();
  if (!panels) return;
  panels->OpenBuildingMovePanel(IsShown(m_towersRewardGO), IsShown(m_towerPointsRewardGO),
                                IsShown(m_contructionPointsRewardGO), false);
  m_editor = panels->TownEditHUD();
  if (!m_editor) return;
  m_editor->Owner().GetOrAdd<FadeGroup>()->SetOpacity(0);
  m_editor->SetPlaceBeneath(&Owner());
  m_editor->SetCloseButtonInteractable(false);
  auto* flight = IsShown(m_towersRewardGO) ? m_towersRewardGO->Get<MoveToTargetController>() : nullptr;
  if (flight && m_editor->m_cardToUnlock) flight->SetTarget(&m_editor->m_cardToUnlock->Owner());
  if (IsShown(m_towerPointsRewardGO)) m_editor->SetReserveTowerPointForLevelUp(true);
  if (IsShown(m_contructionPointsRewardGO)) m_editor->SetReserveConstructionPointsForLevelUp(true);
}

void TownLevelUpDetailsUI::ShowEditor() {
  if (m_editor) m_editor->Owner().GetOrAdd<FadeGroup>()->SetOpacity(1);
}

// Shrinks long texts so that they fit into the largest speech bubble.
Routine TownLevelUpDetailsUI::FitSpeechCR() {
  while (m_DidiText->Text().empty()) co_await NextFrame();
  co_await NextFrame();
  UIUtils::SetEnabled(m_DidiHLG, false);
  UIUtils::SetEnabled(m_DidiCSF, false);
  UIUtils::SetEnabled(m_DidiText->Get<FitToContent>(), false);
  ScreenRect& text = *m_DidiText->Owner().Rect();
  if (text.Width() <= c_widestSpeech) co_return;
  if (m_DidiSpeechBubbleRect) m_DidiSpeechBubbleRect->SetSize(Axis::Horizontal, c_widestBubble);
  text.SetSize(Axis::Horizontal, c_widestSpeech);
  m_DidiText->SetBestFit(true);
}

// --- Sequence ---

void TownLevelUpDetailsUI::OnEnabled() {
  if (m_DidiText) Start(FitSpeechCR());
  if (InputManager* input = InputManager::Instance()) input->GiveFocus(this);
}

void TownLevelUpDetailsUI::OnDisabled() {
  if (InputManager* input = InputManager::Instance()) input->UIClosed(this);
  if (m_editor) {  // the player continues in the editor and must be able to close it
    ShowEditor();
    m_editor->SetCloseButtonInteractable(true);
  }
  if (TownHUDUI* town = Screens::TownHUD()) town->ShowMoveModeNotification();
  del_summaryClosed.Raise(this);
}

void TownLevelUpDetailsUI::OnContinueClicked() {
  if (std::exchange(m_inputRecieved, true)) return;
  UIUtils::SetActive(m_continueButton, false);
  if (IsShown(m_towersRewardGO) || IsShown(m_obstaclesRewardGO) || IsShown(m_obstacleHealthRewardGO)) ShowEditor();
  AnimateNextReward();
}

void TownLevelUpDetailsUI::OnAllRevealed() {
  UIUtils::SetTrigger(m_animator, "ContinueClicked");
}

void TownLevelUpDetailsUI::Animator_CollectSafeReward() {
  const WorldRegionTownNameHUDUI* top = Screens::TopBar();
  if (!m_safeRewarded || !top || !top->TownNameplate()) {
    CloseUI();
    return;
  }
  top->TownNameplate()->DisplayLevelUpRewards();
  Start(LeaveWithoutSafeCR());
}

// Closes the summary if the server does not respond in time. TownNameAndLevel then opens the safe later.
Routine TownLevelUpDetailsUI::LeaveWithoutSafeCR() {
  co_await Seconds(c_longestWaitForSafe);
  CloseUI();
}

void TownLevelUpDetailsUI::Animator_TriggerDidiVO() {
  if (const Ref<SpecificSoundGroup> line = LineOf(m_didiLinesAudio, PlayerLevel())) line->Play();
}

void TownLevelUpDetailsUI::OnRewardReady(bool a_shown) {
  if (a_shown) CloseUI();
}

void TownLevelUpDetailsUI::CloseUI() {
  if (TownHUDUI* town = Screens::TownHUD()) town->RefreshEventButton();
  Destroy(&Owner());
}

void TownLevelUpDetailsUI::CloseUI(bool a_force) {
  if (!a_force) OnContinueClicked();
}

void TownLevelUpDetailsUI::OnExitComplete() {
  Owner().SetActive(false);
  Destroy(&Owner());
}

void TownLevelUpDetailsUI::Animator_ShowArsenalButton() {
  Lift(&TownHUDUI::LibraryButton, true);
}
void TownLevelUpDetailsUI::Animator_HideArsenalButton() {
  Lift(&TownHUDUI::LibraryButton, false);
}
void TownLevelUpDetailsUI::Animator_ShowGuildButton() {
  Lift(&TownHUDUI::SocialButton, true);
}
void TownLevelUpDetailsUI::Animator_TriggerGuildButtonPulse() {
  Pulse(&TownHUDUI::SocialButton);
}
void TownLevelUpDetailsUI::Animator_HideGuildButton() {
  Lift(&TownHUDUI::SocialButton, false);
}
void TownLevelUpDetailsUI::Animator_ShowBuildButton() {
  Lift(&TownHUDUI::MoveModeButton, true);
}
void TownLevelUpDetailsUI::Animator_TriggerBuildButtonPulse() {
  Pulse(&TownHUDUI::MoveModeButton);
}
void TownLevelUpDetailsUI::Animator_HideBuildButton() {
  Lift(&TownHUDUI::MoveModeButton, false);
}
void TownLevelUpDetailsUI::Animator_ShowMapButton() {
  if (TownHUDUI* town = Screens::TownHUD()) town->ShowBattleButtonAsPopup();
}
void TownLevelUpDetailsUI::Animator_TriggerMapButtonPulse() {
  if (TownHUDUI* town = Screens::TownHUD()) town->PulseBattleButton();
}
void TownLevelUpDetailsUI::Animator_HideMapButton() {
  if (TownHUDUI* town = Screens::TownHUD()) town->HideBattleButtonAsPopup();
}

// --- LevelUpSummaryAnimationHelper ---

QORV_DESCRIBE(LevelUpSummaryAnimationHelper) {
  type.Namespace("QorvSim.Client.UI");
  QORV_FIELDS(m_UI, m_townEditHUDUI);
  QORV_METHODS(AnimateNextReward);
#define QORV_CALL(Name) type.Method(#Name, &Self::CallMethod<&TownLevelUpDetailsUI::Name>)
  QORV_CALL(Animator_ShowArsenalButton);
  QORV_CALL(Animator_HideArsenalButton);
  QORV_CALL(Animator_ShowGuildButton);
  QORV_CALL(Animator_TriggerGuildButtonPulse);
  QORV_CALL(Animator_HideGuildButton);
  QORV_CALL(Animator_ShowBuildButton);
  QORV_CALL(Animator_TriggerBuildButtonPulse);
  QORV_CALL(Animator_HideBuildButton);
  QORV_CALL(Animator_ShowMapButton);
  QORV_CALL(Animator_TriggerMapButtonPulse);
  QORV_CALL(Animator_HideMapButton);
#undef QORV_CALL
#define QORV_CALL(Name) type.Method(#Name, &Self::CallEditorMethod<&TownEditHUDUI::Name>)
  QORV_CALL(Animator_TriggerNewTowerSlotUnlocked);
  QORV_CALL(Animator_TriggerBuildingTabPulse);
  QORV_CALL(Animator_TriggerBuildingHealth);
  QORV_CALL(Animator_TriggerTowerPointsUpdate);
  QORV_CALL(Animator_TriggerConstructionPointsUpdate);
  QORV_CALL(Animator_TriggerTowerZonePulse);
#undef QORV_CALL
}

template <auto Method>
void LevelUpSummaryAnimationHelper::CallEditorMethod() {
  if (!m_townEditHUDUI) {
    CallMethod<&TownLevelUpDetailsUI::Animator_TriggerBuildButtonPulse>();
  } else if constexpr (std::is_member_function_pointer_v<decltype(Method)>) {
    (m_townEditHUDUI.Get()->*Method)();
  } else {
    Method();
  }
}

void LevelUpSummaryAnimationHelper::AnimateNextReward() {
  if (auto* tiles = Owner().GetInParents<RewardReveal>()) tiles->AnimateNextReward();
}

void LevelUpSummaryAnimationHelper::OnStarted() {
  if (!m_UI) m_UI = Owner().GetInParents<TownLevelUpDetailsUI>();
}

}  // namespace qorv
