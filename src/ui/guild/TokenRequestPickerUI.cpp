#include "ui/guild/TokenRequestPickerUI.h"

#include <fmt/format.h>

#include "assets/AssetCacher.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Label.h"
#include "engine/screen/ScrollView.h"
#include "foundation/collections/StableSort.h"
#include "foundation/text/CompareText.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "services/guild/QorvGuildManager.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/game/Current.h"
#include "simulation/guild/GuildConfig.h"
#include "simulation/guild/TokenGiftingManager.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"
#include "ui/army/ArsenalTokenDragger.h"
#include "ui/army/ArsenalTokenEntry.h"
#include "ui/base/GameSettings.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIUtils.h"
#include "ui/guild/TokenActionsUI.h"
#include "ui/hud/BlockWorldInteractionBehavior.h"

namespace qorv {

QORV_DESCRIBE(TokenRequestPickerUI) {
  QORV_FIELDS(m_bgShade, m_titleText, m_scrollRect, m_zirurAttachPoint, m_towersAttachPoint, m_requestAmountCommon,
              m_requestAmountRare, m_requestsAllowedText, m_arsenalTokenEntryTID, m_titleLocText);
  QORV_METHODS(OnCloseButtonClicked);
}

TokenRequestPickerUI::TokenRequestPickerUI() = default;
TokenRequestPickerUI::~TokenRequestPickerUI() = default;

// --- Opening and closing ---

void TokenRequestPickerUI::OnCreated() {
  auto* blocker = Owner().GetInChildren<BlockWorldInteractionBehavior>(true);
  if (!blocker) return;
  blocker->OnHideCallback = [self = Ref(this)] {
    if (self) self->OnCloseButtonClicked();
  };
}

void TokenRequestPickerUI::OnEnabled() {
  QorvBaseUI::OnEnabled();
  UIUtils::SetText(m_titleText, m_titleLocText);
  const PlayerData* player = PlayerData::Current();
  const TokenGiftingManager& limits = TokenGiftingManager::Get();
  const auto show = [&](const Ref<Label>& a_label, Enums::RARITY a_rarity) {
    const int32_t amount = player && player->PvP ? limits.GetRequestLimit(player->PvP->CurrentBandID(), a_rarity) : 0;
    if (a_label) a_label->SetText(fmt::format("x{}", amount));
  };
  show(m_requestAmountCommon, Enums::RARITY::COMMON);
  show(m_requestAmountRare, Enums::RARITY::RARE);
  Init();
}

void TokenRequestPickerUI::Init() {
  const QorvGuildManager* guilds = QorvGuildManager::Instance();
  if (guilds) {
    const auto hours = static_cast<int32_t>(guilds->GetGuildConfig().TokenRequestDuration().TotalHours());
    UIUtils::SetMadlibArgs(m_requestsAllowedText, "TIME", Value(hours), true);
  }
  Start(LoadArsenalCR());
}

void TokenRequestPickerUI::OnDestroyed() {
  m_currentSelectedUnitItem = nullptr;
  m_tokenActionsUI = nullptr;
  m_grey.clear();
  if (const std::function<void()> callback = std::exchange(del_OnClosed, nullptr)) callback();
}

// --- List ---

static int Compare(Enums::FACTION a_leftFaction, Enums::FACTION a_rightFaction, Enums::RARITY a_leftRarity,
                   Enums::RARITY a_rightRarity, LocalizationText* a_leftName, LocalizationText* a_rightName) {
  if (a_leftFaction != a_rightFaction) return a_leftFaction < a_rightFaction ? -1 : 1;
  if (a_leftRarity != a_rightRarity) return a_leftRarity < a_rightRarity ? -1 : 1;
  if (!a_leftName || !a_rightName) return 0;
  const auto names = CompareText(a_leftName->Text(), a_rightName->Text());
  return names < 0 ? -1 : names > 0 ? 1 : 0;
}

int TokenRequestPickerUI::SortCitizens(const Ref<CitizenData>& a_left, const Ref<CitizenData>& a_right) {
  const UnitTemplate& left = *a_left->Template();
  const UnitTemplate& right = *a_right->Template();
  return Compare(left.Faction, right.Faction, left.Rarity, right.Rarity, left.DisplayName(), right.DisplayName());
}
int TokenRequestPickerUI::SortTowers(const Ref<DefenseTowerUnitData>& a_left,
                                     const Ref<DefenseTowerUnitData>& a_right) {
  const BuildingManager& buildings = BuildingManager::Get();
  const Ref<TowerDataTemplate> left = buildings.FindTowerData(a_left->TowerDataTemplateID);
  const Ref<TowerDataTemplate> right = buildings.FindTowerData(a_right->TowerDataTemplateID);
  return Compare(left->m_faction, right->m_faction, left->m_rarity, right->m_rarity, left->DisplayName.Get(),
                 right->DisplayName.Get());
}

Routine TokenRequestPickerUI::LoadArsenalCR() {
  UIUtils::SetActive(m_zirurAttachPoint, false);
  UIUtils::SetActive(m_towersAttachPoint, false);
  co_await NextFrame();
  UIUtils::SetActive(m_zirurAttachPoint, true);
  UIUtils::SetActive(m_towersAttachPoint, true);
  co_await Run(PopulateLibrary());
}

ArsenalTokenEntry* TokenRequestPickerUI::MakeEntry(const Ref<SceneObject>& a_parent) {
  return AssetCacher::Get().InstantiateComponent<ArsenalTokenEntry>(m_arsenalTokenEntryTID, a_parent.Get());
}

// Returns true if the unit or tower needs more tokens to reach the highest level.
static bool NeedsTokens(int32_t a_forNextLevel, int32_t a_held, const LevelInfoTemplate* a_levels, int32_t a_level) {
  return a_forNextLevel >= 0 && a_levels && a_held < a_levels->GetTokensToMax(a_level);
}

void TokenRequestPickerUI::Add(ArsenalTokenEntry& a_entry, bool a_isNeeded) {
  a_entry.ShowRequestView();
  if (a_entry.UnitDragger()) a_entry.UnitDragger()->SetEnabled(false);
  a_entry.SetShowName(true);
  a_entry.del_elementClicked.Add(this, &TokenRequestPickerUI::UnitItemSelected);
  a_entry.SetRequestTokenState(true);
  if (a_isNeeded) return;
  a_entry.SetPortraitGreyScale();
  a_entry.Owner().SetActive(false);
  m_grey.push_back(&a_entry);
}
void TokenRequestPickerUI::ShowGreyOnes() {
  for (const Ref<ArsenalTokenEntry>& entry : std::exchange(m_grey, {})) {
    entry->Owner().MoveLast();
    entry->Owner().SetActive(true);
  }
}

// Creates one entry per frame.
Routine TokenRequestPickerUI::PopulateLibrary() {
  using RARITY = Enums::RARITY;
  const auto isAsked = [](RARITY a_rarity) { return a_rarity != RARITY::EPIC && a_rarity != RARITY::LEGENDARY; };
  const LevelInfoManager& levels = LevelInfoManager::Get();
  const Ref<TownInstance> town(Current::PlayerTown());  // keeps the town alive if the player is reloaded meanwhile
  if (!town || !town->Data) co_return;
  const Ref<TownData> data = town->Data;

  std::vector<Ref<CitizenData>> units = data->AllCitizens;
  std::erase_if(units, [](const Ref<CitizenData>& a_unit) { return !a_unit || !a_unit->Template(); });
  StableSort(units, &SortCitizens);
  for (const Ref<CitizenData>& unit : units) {
    const RARITY rarity = unit->Template()->Rarity;
    ArsenalTokenEntry* entry = isAsked(rarity) ? MakeEntry(m_zirurAttachPoint) : nullptr;
    if (!entry) continue;
    entry->LoadCitizenData(unit.Get(), false, false, false);
    Add(*entry, NeedsTokens(unit->GetRewardTokensToLevelUp(), unit->RewardTokens(), levels.FindCitizenLevelInfo(rarity),
                            unit->Level()));
    co_await NextFrame();
  }
  ShowGreyOnes();

  const BuildingManager& buildings = BuildingManager::Get();
  std::vector<Ref<DefenseTowerUnitData>> towers = data->AllDefenseTowers;
  std::erase_if(towers, [&](const Ref<DefenseTowerUnitData>& a_tower) {
    return !a_tower || !buildings.FindTowerData(a_tower->TowerDataTemplateID);
  });
  StableSort(towers, &SortTowers);
  for (const Ref<DefenseTowerUnitData>& tower : towers) {
    const RARITY rarity = buildings.FindTowerData(tower->TowerDataTemplateID)->m_rarity;
    ArsenalTokenEntry* entry = isAsked(rarity) ? MakeEntry(m_towersAttachPoint) : nullptr;
    if (!entry) continue;
    entry->LoadDefenseTowerData(tower.Get(), false);
    Add(*entry, NeedsTokens(tower->GetRewardTokensToLevelUp(*town), tower->UpgradeTokens,
                            levels.FindTowerLevelInfo(rarity), tower->Level));
    co_await NextFrame();
  }
  ShowGreyOnes();
}

// --- Selected entry ---

void TokenRequestPickerUI::UnitItemSelected(ArsenalTokenEntry* a_entry) {
  m_currentSelectedUnitItem = a_entry;
  ShowUnitActionsPopup(true);
}

void TokenRequestPickerUI::ShowUnitActionsPopup(bool a_show) {
  if (a_show && !m_tokenActionsUI) {
    const int32_t popup = GameSettings::Screens().TokenActionsUITID();
    m_tokenActionsUI = AssetCacher::Get().InstantiateComponent<TokenActionsUI>(popup, &Owner());
  }
  const bool isShown = a_show && m_currentSelectedUnitItem;
  UIUtils::SetActive(m_tokenActionsUI, isShown);
  if (!isShown || !m_tokenActionsUI) return;
  TokenActionsUI& popup = *m_tokenActionsUI;
  popup.Owner().MoveLast();
  popup.SetTokenRequestView(this);
  popup.SetEquipped(false);
  const ArsenalTokenEntry& entry = *m_currentSelectedUnitItem;
  if (entry.GetCitizenData()) {
    popup.LoadCitizenData(entry.GetCitizenData().Get(), false, false, false);
  } else {
    popup.LoadDefenseTowerData(entry.GetTowerData().Get(), false);
  }
  popup.SetSelected(true);
  popup.SetRequestButtonActive(!entry.IsGray());
}

void TokenRequestPickerUI::ShowTitle(bool a_show) {
  if (m_titleText) UIUtils::SetActive(Ref<SceneObject>(m_titleText->Owner().Parent()), a_show);
}
void TokenRequestPickerUI::RefreshCurrentUnit() {
  ShowTitle(true);
  if (!m_currentSelectedUnitItem) return;
  m_currentSelectedUnitItem->RefreshSelf();
  m_currentSelectedUnitItem->ShowRequestView();
  if (m_currentSelectedUnitItem->IsGray()) m_currentSelectedUnitItem->SetPortraitGreyScale();
}
void TokenRequestPickerUI::OnUnitActionRequestTokensClicked() {
  RequestTokensForUnit(m_currentSelectedUnitItem.Get());
}
void TokenRequestPickerUI::RequestTokensForUnit(ArsenalTokenEntry* a_entry) {
  if (!a_entry || IsClosing()) return;
  OnUnitTokenRequested.Raise(a_entry);
  BaseClose(true);
}

}  // namespace qorv
