#include "ui/defense/DefenseLogEntry.h"

#include <algorithm>

#include "client/input/InputManager.h"
#include "client/start/QorvMatchmaker.h"
#include "engine/scene/SceneObject.h"
#include "engine/screen/Button.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "engine/screen/text/MarkUp.h"
#include "engine/view/Texture.h"
#include "foundation/logging/Guarded.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "foundation/types/Value.h"
#include "localisation/LocSettings.h"
#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "platform/tasks/Runnable.h"
#include "services/guild/GuildInfo.h"
#include "services/guild/GuildManager.h"
#include "simulation/combat/CombatManager.h"
#include "simulation/combat/recording/InputRecorder.h"
#include "simulation/combat/reports/BattleRecordPvP.h"
#include "simulation/game/Current.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"
#include "simulation/world/PvPData.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/base/Screens.h"
#include "ui/base/UIUtils.h"
#include "ui/base/icons/ImageSwapper.h"
#include "ui/base/icons/SpriteDisplayData.h"
#include "ui/base/loading/LoadingScreen.h"
#include "ui/combat/CombatHUDUI.h"
#include "ui/defense/AttackerMessage.h"
#include "ui/defense/DefenseLogPanel.h"
#include "ui/flow/FightSummary.h"
#include "ui/flow/ScoutingPhase.h"
#include "ui/hud/TownHUDUI.h"
#include "ui/ranks/RankIconPanel.h"

namespace qorv {

// --- DefenseLogUnitEntry ---

QORV_DESCRIBE(DefenseLogUnitEntry) {
  QORV_FIELDS(m_unitImage, m_lvlTxt, m_lvlImage, m_deathCount);
}

DefenseLogUnitEntry::DefenseLogUnitEntry() = default;
DefenseLogUnitEntry::~DefenseLogUnitEntry() = default;

void DefenseLogUnitEntry::SetupUnitRecord(int32_t a_unitTemplateID, int32_t a_level, int32_t a_deathCount) {
  const Ref<UnitTemplate> unit = UnitManager::Get().FindUnit(a_unitTemplateID);
  if (!unit) return;
  SpriteDisplayData::UpdateImage(m_unitImage, unit->GetIcon());
  if (m_lvlTxt) m_lvlTxt->SetText(std::to_string(a_level));
  if (m_deathCount) m_deathCount->SetText(std::to_string(a_deathCount));
  if (m_lvlImage) m_lvlImage->SetColor(GameSettings::Tokens().GetRarityColorTint(unit->Rarity));
}

// --- DefenseLogEntry ---

QORV_DESCRIBE(DefenseLogEntry) {
  QORV_FIELDS(m_timeSinceAttack, m_opponentLvlTxt, m_opponentNameTxt, m_opponentELOTxt, m_opponentRankView, m_unitsUsed,
              m_timeRemainingTxt, m_damageTxt, m_Star01, m_Star02, m_Star03, m_playerELOAdjustedTxt, m_CollectButtonGO,
              m_RemoveButtonGO, m_RevengeButtonGO, m_isEqualGO, m_WatchButtonGO, m_ReWatchButtonGO, m_contentParent,
              m_isNewGO, m_unknownObject, m_guildName, m_guildIcon, m_pvpMessageText, ELOIncreaseColor,
              ELODecreaseColor);
  QORV_METHODS(WatchButtonClicked, RevengeButtonClicked, RemoveButtonClicked, CollectButtonClicked);
}

LogSubSystem& DefenseLogEntry::SubSys = LogSubSystem::Create("DefenseLogEntry", LogLevel::All);

DefenseLogEntry::DefenseLogEntry() = default;
DefenseLogEntry::~DefenseLogEntry() = default;

double DefenseLogEntry::GetSecondsSinceAttack() const {
  return m_record ? m_record->GetTimeSinceAttack().TotalSeconds() : 0;
}
bool DefenseLogEntry::OffersRevenge() const {
  return !defenderWon && !m_record->m_revengeTaken;
}

SceneObject* DefenseLogEntry::CreateRecord(Ref<BattleRecordPvP> a_record) {
  m_record = std::move(a_record);
  defenderWon = m_record && m_record->m_starsAwarded < 2;
  const bool canShow = CanShow();
  UIUtils::SetActive(m_contentParent, canShow);
  UIUtils::SetActive(m_unknownObject, !canShow);
  if (!canShow) return nullptr;
  ShowTimeSinceAttack();
  ShowButtons();
  ShowOpponent();
  ShowBattle();
  ShowUnits();
  ShowELOChange();
  ShowAttackerMessage();
  return &Owner();
}

void DefenseLogEntry::ShowTimeSinceAttack() {
  const TimeSpan time = std::max(m_record->GetTimeSinceAttack(), TimeSpan());  // negative if the clocks differ
  m_timeSinceAttack->SetText(LocSettings::Current().GetTimeString(time) + " ago");
}

void DefenseLogEntry::ShowAttackerMessage() {
  if (m_pvpMessageText) AttackerMessage::Of(*m_record).ShowOn(m_pvpMessageText);
}

// Returns false if the .tree file is incomplete, or if the record has more units than can be displayed.
bool DefenseLogEntry::CanShow() const {
  const Ref<Label> labels[] = {m_timeSinceAttack,  m_opponentLvlTxt, m_opponentNameTxt,     m_opponentELOTxt,
                               m_timeRemainingTxt, m_damageTxt,      m_playerELOAdjustedTxt};
  const auto isThere = [](const auto& a_part) { return a_part != nullptr; };
  return m_record && std::ranges::all_of(labels, isThere) && m_Star01 && m_Star02 && m_Star03 &&
         std::ranges::all_of(m_unitsUsed, isThere) && m_record->m_citizenIDs.size() <= m_unitsUsed.size() &&
         m_record->m_citizenLevels.size() >= m_record->m_citizenIDs.size();
}

void DefenseLogEntry::ShowButtons() {
  const bool hasReplay = m_record->ReplayAvailable();
  UIUtils::SetActive(m_WatchButtonGO, hasReplay && !m_record->m_hasBeenWatched);
  UIUtils::SetActive(m_ReWatchButtonGO, hasReplay && m_record->m_hasBeenWatched);
  UIUtils::SetActive(m_isNewGO, !m_record->m_hasBeenViewed);
  UIUtils::SetActive(m_CollectButtonGO, false);
  UIUtils::SetActive(m_RemoveButtonGO, true);
  // When the row above is removed, this button moves under the finger. A repeated tap must not delete a revenge.
  if (Button* remove = m_RemoveButtonGO ? m_RemoveButtonGO->Get<Button>() : nullptr) {
    remove->isFinal = OffersRevenge();
  }
  UIUtils::SetActive(m_RevengeButtonGO, OffersRevenge());
  constexpr int32_t c_muchStronger = 200;
  const PlayerData* player = PlayerData::Current();
  const int32_t own = player ? player->PvP->DisplayELO() : 0;
  UIUtils::SetActive(m_isEqualGO, AttackerMessage::ShownRating(*m_record) < own + c_muchStronger);
}

void DefenseLogEntry::ShowOpponent() {
  m_opponentLvlTxt->SetText(std::to_string(m_record->m_attackerLevel));
  m_opponentELOTxt->SetText(std::to_string(AttackerMessage::ShownRating(*m_record)));
  m_opponentNameTxt->SetText(EscapeTags(m_record->m_attackerName));
  if (m_opponentRankView) m_opponentRankView->Init(m_record->m_attackerBand, Enums::SURVIVALREWARDBAND::NONE, -1);

  UIUtils::SetActive(m_guildName, false);
  UIUtils::SetActive(m_guildIcon, false);
  GuildManager* guilds = GuildManager::Instance();
  if (!guilds) return;
  const auto onGuild = [self = Ref(this), record = m_record](QorvGuildInfo* a_guild) {
    if (self && a_guild && self->m_record == record) self->ShowGuild(a_guild);
  };
  guilds->GetOtherPlayersGuild(m_record->m_attackerHandleID, onGuild, nullptr);
}

void DefenseLogEntry::ShowGuild(const Ref<GuildInfo>& a_guild) {
  UIUtils::SetActive(m_guildName, true);
  if (m_guildName) m_guildName->SetText(EscapeTags(a_guild->Name));
  UIUtils::SetActive(m_guildIcon, a_guild->BannerImage != nullptr);
  if (a_guild->BannerImage) {
    if (m_guildIcon) m_guildIcon->SetTexture(a_guild->BannerImage);
    return;
  }
  a_guild->LoadBannerImage([self = Ref(this), record = m_record, a_guild] {
    if (!self || self->m_record != record || !self->m_guildIcon || !a_guild->BannerImage) return;
    UIUtils::SetActive(self->m_guildIcon, true);
    self->m_guildIcon->SetTexture(a_guild->BannerImage);
  });
}

void DefenseLogEntry::ShowBattle() {
  // The parent objects also contain the icons.
  UIUtils::SetActive(m_damageTxt->Owner().Parent(), defenderWon);
  UIUtils::SetActive(m_timeRemainingTxt->Owner().Parent(), !defenderWon);
  m_damageTxt->SetText(std::to_string(m_record->m_damageDone) + "%");
  LocSettings::Current().FormatWithCombatTime(m_timeRemainingTxt, TimeSpan::FromSeconds(m_record->m_timeRemaining));
  m_Star01->SetCurrentIndex(m_record->m_starsAwarded > 0);
  m_Star02->SetCurrentIndex(m_record->m_starsAwarded > 1);
  m_Star03->SetCurrentIndex(m_record->m_starsAwarded > 2);
}

void DefenseLogEntry::ShowUnits() {
  const std::vector<int32_t>& units = m_record->m_citizenIDs;
  for (size_t i = 0; i < m_unitsUsed.size(); ++i) {
    const bool isUsed = i < units.size() && units[i] > 0;
    UIUtils::SetActive(m_unitsUsed[i], isUsed);
    if (!isUsed) continue;
    const int32_t deaths = i < m_record->m_citizensKilled.size() ? m_record->m_citizensKilled[i] : 0;
    m_unitsUsed[i]->SetupUnitRecord(units[i], m_record->m_citizenLevels[i], deaths);
  }
}

void DefenseLogEntry::ShowELOChange() {
  const int32_t change = m_record->m_defenderELOChange;
  m_playerELOAdjustedTxt->SetText((change < 0 ? "" : "+") + std::to_string(change));
  m_playerELOAdjustedTxt->SetColor(Color(change < 0 ? ELODecreaseColor : ELOIncreaseColor));
}

// --- Replay ---

void DefenseLogEntry::WatchButtonClicked() {
  if (!CanInteractWithButtons || !m_record->ReplayAvailable()) return;
  CombatHUDUI::PvPReplayRecord = m_record;
  LoadingScreen::Show();
  // Independent of this object, because the log closes in the meantime.
  Runnable::Run(WatchCR(this, m_record), "WatchReplayCR");
}

Routine DefenseLogEntry::WatchCR(Ref<DefenseLogEntry> a_self, Ref<BattleRecordPvP> a_record) {
  co_await Through(LoadingScreen::WaitUntilShownCR());
  a_record->MarkBattleRecordWatched();
  if (a_self) a_self->ClosePanel.Raise();
  try {
    StartReplay(a_record);
    LoadingScreen::Hide();
  } catch (const std::exception& error) {
    log::Final(SubSys.Error() + "The replay cannot be shown: " + LogText(error));
    if (ScoutingPhase* scouting = Screens::Scouting()) scouting->ExitWhileInScouting();
    if (GameInstance* game = Current::Game()) {
      game->Input->EndPlayback();  // restores the random seed
      game->Combat->FinalCombatCleanup();
    }
    if (FightSummary* summary = Screens::Summary()) summary->ReturnHomeAfterReplay();  // hides the loading screen
  }
}

void DefenseLogEntry::StartReplay(const Ref<BattleRecordPvP>& a_record) {
  WorldMapClientManager* map = WorldMapClientManager::Instance();
  DefenseLogPanel::ReplayStartLocation = map ? map->WorldMapState() : WORLDMAP_STATE::CLOSED;
  if (map && map->MapIsOpen()) {
    map->CloseMap();
    if (TownHUDUI* town = Screens::TownHUD()) town->ExitMapToHUD();
  }
  // A notification may have opened a screen below the log. During the replay, the player could start another fight from
  // there.
  if (InputManager* input = InputManager::Instance()) input->CloseFocusStack();
  GameInstance* game = Current::Game();
  if (!game) return;
  game->Input->SetRecording(a_record->m_replayData);
  game->Input->PreparePlayback(a_record, nullptr);
  game->Combat->SetReplayRecord(a_record);
}

// --- Other buttons ---

void DefenseLogEntry::RevengeButtonClicked() {
  if (QorvMatchmaker::LoadingPVPTown || !CanInteractWithButtons || m_record->m_revengeTaken) return;
  // Remains until the town has loaded or the search has failed, so that the player cannot open other screens in the
  // meantime. Shown before the search, which may fail immediately.
  LoadingScreen::Show();
  WorldMapClientManager* map = WorldMapClientManager::Instance();
  if (map && map->MapIsOpen()) {
    if (TownHUDUI* town = Screens::TownHUD()) town->ExitMapToHUD();
    map->CloseMap();
  }
  m_record->GetRevengeTarget([self = Ref(this)] {
    if (self) self->ClosePanel.Raise();
    CombatManager* combat = Current::Combat();
    if (!combat) return;
    combat->ForceReturnToTown = true;
    combat->IsRevenge = true;
  });
}

void DefenseLogEntry::RemoveButtonClicked() {
  if (std::exchange(m_isRemoved, true)) return;
  m_record->RemoveRecord();
  Removed.Raise(this);
  Destroy(&Owner());
}
void DefenseLogEntry::CollectButtonClicked() {
  UIUtils::SetActive(m_CollectButtonGO, false);
  UIUtils::SetActive(m_RemoveButtonGO, true);
}

}  // namespace qorv
