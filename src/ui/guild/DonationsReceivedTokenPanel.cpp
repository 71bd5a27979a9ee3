/*
 * Fills a tile with one unit or one tower and keeps its token progress current. Each load first
 * clears the tile, then stores the new data, shows name and level, and uses an ArmyToken to set
 * rarity, progress and portrait. Token() rebuilds that ArmyToken from the stored fields, so
 * listening and later updates work only while those fields are set. When the token count changes,
 * UpdateTokenAmount recalculates the bar. The full state and the selection together decide whether
 * the fill pulses.
 */
#include "ui/guild/DonationsReceivedTokenPanel.h"

#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "simulation/game/Current.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/DefenseTowerUnitData.h"
#include "simulation/town/TownInstance.h"
#include "simulation/town/buildings/BuildingManager.h"
#include "simulation/units/TowerDataTemplate.h"
#include "simulation/units/UnitTemplate.h"
#include "ui/army/ArmyToken.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/safes/LevelProgress.h"

namespace qorv {

QORV_DESCRIBE(DonationsReceivedTokenPanel) {
  QORV_FIELDS(m_RarityTintItems, m_displayNameField, m_selectedBackplane, m_levelRootGO, m_levelData, m_levelProgressTF,
              m_levelFillImage, m_constantFillPulse, m_lockedPortraitTintColor);
}

DonationsReceivedTokenPanel::DonationsReceivedTokenPanel() = default;
DonationsReceivedTokenPanel::~DonationsReceivedTokenPanel() = default;

void DonationsReceivedTokenPanel::OnCreated() {
  SetSelected(false);
}

// --- Content ---

void DonationsReceivedTokenPanel::ClearData() {
  Clear();
  // Must come before the fields are cleared: the event is found through Token(), which reads them.
  // In the other order the old unit's listener would stay registered.
  ListenToTokenChanges(false);
  m_CitizenData = nullptr;
  m_LockedUnitTemplate = nullptr;
  m_TowerData = nullptr;
  m_towerDataTemplate = nullptr;
  m_isFull = false;
  ResetRarity();
}

void DonationsReceivedTokenPanel::LoadCitizenData(CitizenData* a_citizen, bool /*a_preventInspection*/,
                                                  bool /*a_showExhaustion*/, bool /*a_isNew*/) {
  ClearData();
  // Runs for null too, so a null citizen leaves the tile cleared.
  Init(a_citizen);
  if (!a_citizen) return;
  // Must be set before UpdateCitizenData, which returns at once if no citizen is loaded.
  m_CitizenData = a_citizen;
  SetNameAndLevel(a_citizen->Template()->DisplayName()->Text(), a_citizen->Level());
  UpdateCitizenData(a_citizen, false);
}

void DonationsReceivedTokenPanel::UpdateCitizenData(CitizenData* a_citizen, bool /*a_unused*/) {
  if (!m_CitizenData) return;
  // Registers again even if the update turns out to be for another unit. This is harmless, because
  // the listener still belongs to the loaded citizen.
  ListenToTokenChanges(true);
  if (!a_citizen || a_citizen->TemplateID() != m_CitizenData->TemplateID()) return;
  if (m_levelData) m_levelData->SetText(std::to_string(a_citizen->Level()));
  ShowOwned(ArmyToken(a_citizen, a_citizen->Template()));
}

void DonationsReceivedTokenPanel::ShowOwned(const ArmyToken& a_token) {
  SetRarity(static_cast<int32_t>(a_token.Rarity()));
  SetLevelProgressBars(a_token.Held(), a_token.Needed(), a_token.Rarity());
  ShowPortrait(a_token.Picture(), Color(1, 1, 1, 1));
}

void DonationsReceivedTokenPanel::LoadDefenseTowerData(DefenseTowerUnitData* a_tower, bool /*a_isNew*/) {
  ClearData();
  Init(a_tower, false);
  if (!a_tower) return;
  m_TowerData = a_tower;
  // ClearData has emptied both unit fields, so Token() falls through to the tower fields set here.
  // Without a template or a player town, the method stops before any name, progress or listener is
  // set.
  m_towerDataTemplate = BuildingManager::Get().FindTowerData(a_tower->TowerDataTemplateID);
  if (!m_towerDataTemplate || !Current::PlayerTown()) return;
  SetNameAndLevel(m_towerDataTemplate->DisplayName->Text(), a_tower->Level);
  ShowOwned(Token());
  ListenToTokenChanges(true);
}

void DonationsReceivedTokenPanel::SetNameAndLevel(const std::string& a_name, int32_t a_level) {
  if (m_levelData) m_levelData->SetText(std::to_string(a_level));
  // Without a root object, the parent of the level label is hidden or shown instead. If the label
  // is missing too, the reference stays null.
  const Ref<SceneObject> level = m_levelRootGO || !m_levelData ? m_levelRootGO : Ref(m_levelData->Owner().Parent());
  UIUtils::SetActive(level, a_level > 0);
  if (m_displayNameField) m_displayNameField->SetText(a_name);
  // Applies the stored choice again, so a name hidden by SetShowName stays hidden when other data
  // is loaded.
  UIUtils::SetActive(m_displayNameField, m_showName);
}
void DonationsReceivedTokenPanel::SetShowName(bool a_show) {
  m_showName = a_show;
  UIUtils::SetActive(m_displayNameField, a_show);
}

void DonationsReceivedTokenPanel::TintRarityGraphics(int32_t a_rarity) {
  for (const Ref<Visual>& item : m_RarityTintItems) {
    if (item) item->SetColor(GameSettings::Tokens().GetRarityColorTint(a_rarity));
  }
}
void DonationsReceivedTokenPanel::SetRarity(int32_t a_rarity) {
  TintRarityGraphics(a_rarity);
}

void DonationsReceivedTokenPanel::ShowPortrait(int32_t a_sprite, Color a_color) {
  if (!m_portrait) return;
  SpriteDisplayData::UpdateImage(m_portrait, a_sprite);
  // A picture without a sprite is made fully transparent, whatever colour was asked for.
  m_portrait->SetColor(m_portrait->GetSprite() ? a_color : Color(1, 1, 1, 0));
}
void DonationsReceivedTokenPanel::ShowLockedPortrait(int32_t a_sprite) {
  ShowPortrait(a_sprite, m_lockedPortraitTintColor);
}

// --- Token progress ---

void DonationsReceivedTokenPanel::SetLevelProgressBars(int32_t a_held, int32_t a_needed, Enums::RARITY a_rarity) {
  const LevelProgress progress{a_held, a_needed, a_rarity};
  progress.Show({m_levelFillImage, m_levelRootGO, m_levelProgressTF, nullptr});
  // At the highest level there is nothing left to fill, so the tile does not count as full there
  // and does not pulse.
  m_isFull = !progress.IsMaxed() && progress.Share() >= 1;
  RefreshSelection();
}

void DonationsReceivedTokenPanel::UpdateTokenAmount(int32_t a_tokenCount) {
  const ArmyToken token = Token();
  if (token && token.IsOwned()) {
    SetLevelProgressBars(a_tokenCount, token.Needed(), token.Rarity());
  } else {
    // Without an owned unit or tower there is no target to compare with, so the count is passed as
    // both held and needed: 7 tokens go in as 7 of 7.
    SetLevelProgressBars(a_tokenCount, a_tokenCount, Enums::RARITY::COMMON);
  }
}

// Removes the listener before adding it, so that it is never registered twice.
void DonationsReceivedTokenPanel::ListenToTokenChanges(bool a_listens) {
  // The event is looked up anew through the loaded data, so adding and removing reach the same
  // event only while that data stays the same.
  Event<int32_t>* changed = Token().TokenChanged();
  if (!changed) return;
  changed->Remove(this, &DonationsReceivedTokenPanel::UpdateTokenAmount);
  if (a_listens) changed->Add(this, &DonationsReceivedTokenPanel::UpdateTokenAmount);
}

ArmyToken DonationsReceivedTokenPanel::Token() const {
  // A loaded citizen comes first, then a locked unit's template, which is passed with a null
  // citizen. The tower is used only if neither gives a template.
  UnitTemplate* unit = m_CitizenData ? m_CitizenData->Template() : m_LockedUnitTemplate.Get();
  return unit ? ArmyToken(m_CitizenData.Get(), unit) : ArmyToken(m_TowerData.Get(), m_towerDataTemplate.Get());
}

// --- Selection ---

bool DonationsReceivedTokenPanel::Selected() const {
  // The backplane's active state is the only record of the selection, so a tile without a
  // backplane always reports false.
  return m_selectedBackplane && m_selectedBackplane->Active();
}
void DonationsReceivedTokenPanel::SetSelected(bool a_selected) {
  UIUtils::SetActive(m_selectedBackplane, a_selected);
  // Must follow the change of the backplane, because RefreshSelection reads the selection back
  // from it.
  RefreshSelection();
}
void DonationsReceivedTokenPanel::RefreshSelection() {
  UIUtils::SetActive(m_constantFillPulse, !Selected() && IsFull());
}

}  // namespace qorv
