/*
 * Keeps the level, tokens, quest and crystals of one owned unit and passes changes on to missions,
 * the town, the ledger and subscribers. OnDeserialized completes a record after it is built or
 * read. A rise in level is told to the missions and may then grant a quest. Token changes run from
 * ModifyTokenAmount through SetTokenAmount to SetTokenCount, which raises the event, and end with
 * the optional ledger entry. Most getters ask the unit's template, which is looked up on first
 * use.
 */
#include "simulation/player/CitizenData.h"

#include <algorithm>
#include <array>

#include "foundation/json/JsonMarks.h"
#include "foundation/math/CutToInt32.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/economy/crystals/CrystalInstance.h"
#include "simulation/economy/crystals/CrystalSlotData.h"
#include "simulation/economy/currency/QorvCurrencyManager.h"
#include "simulation/economy/missions/ChallengeData.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/missions/QuestManager.h"
#include "simulation/economy/missions/TellMissions.h"
#include "simulation/economy/progression/Experience.h"
#include "simulation/economy/progression/LevelInfoManager.h"
#include "simulation/game/GameInstance.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerInstance.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/town/TownData.h"
#include "simulation/town/TownDataManager.h"
#include "simulation/town/TownDataTemplate.h"
#include "simulation/town/TownInstance.h"
#include "simulation/units/UnitManager.h"
#include "simulation/units/UnitTemplate.h"

namespace qorv {

QORV_DESCRIBE_ENUM(CitizenData::CitizenFlags) {
  type.In<CitizenData>();
  QORV_MEMBERS(CitizenData::CitizenFlags, None, New, QuestCompleted);
}
QORV_DESCRIBE(CitizenData) {
  type.Namespace("QorvSim.Common");
  type.With(New<JsonOptIn>());
  type.Add("m_templateID", &Self::m_templateID).JsonName("TID").AlsoRead("TemplateID");
  type.Add("m_currentLevel", &Self::m_currentLevel).JsonName("LVL").AlsoRead("m_currentLevel");
  type.Add("m_rewardTokens", &Self::m_rewardTokens).JsonName("TOK").AlsoRead("m_rewardTokens");
  type.Add("CurrentQuestID", &Self::CurrentQuestID).JsonName("QST").AlsoRead("CurrentQuestID");
  type.Add("m_flags", &Self::m_flags).JsonName("FLG");
  type.Add("CrystalSlotData", &Self::CrystalSlotData).JsonName("CSD").AlsoRead("CrystalSlotData");
  type.Property("QuestCompleted", &Self::QuestCompleted, &Self::SetQuestCompleted).JsonReadOnly();
  type.Property("IsNew", &Self::IsNew, &Self::SetIsNew).JsonReadOnly();
  // Gives records that were read the same level limits and crystal slots as those built from a
  // template id and level.
  type.Method("OnDeserialized", &Self::OnDeserialized).With(New<JsonAfterRead>());
}

// Leaves CrystalSlotData null. The crystal methods dereference it unchecked, so OnDeserialized has
// to run before them.
CitizenData::CitizenData() = default;
CitizenData::CitizenData(const CitizenData& a_copy) = default;
CitizenData::~CitizenData() = default;

CitizenData::CitizenData(int32_t a_templateID, int32_t a_level)
    : m_templateID(a_templateID), m_currentLevel(a_level), m_flags(CitizenFlags::New) {
  OnDeserialized();
}

CitizenData::CitizenData(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

void CitizenData::OnDeserialized() {
  constexpr int32_t c_highestLevel = 1'000'000;  // for damaged records; leaves room for level + 1
  m_currentLevel = std::clamp(m_currentLevel, 0, c_highestLevel);
  // Slots that were read are kept; only a record without them gets new ones. A unit without a
  // template gets GENERIC slots instead of an exception.
  if (!CrystalSlotData) {
    const UnitTemplate* unit = Template();
    CrystalSlotData = New<qorv::CrystalSlotData>(unit ? unit->Faction : Enums::FACTION::GENERIC);
  }
  CrystalSlotData->OwnerTemplateID = m_templateID;
}

void CitizenData::SetFlag(CitizenFlags a_flag, bool a_value) {
  // Clears the bit first, then sets it again if wanted, so the other flags survive. With New and
  // QuestCompleted set (3), clearing New gives 3 & ~1 = 2.
  const int32_t others = int32_t(m_flags) & ~int32_t(a_flag);
  m_flags = CitizenFlags(others | (a_value ? int32_t(a_flag) : 0));
}

// Caches the template in m_template, which is mutable for this reason. A failed lookup is not
// remembered, so the next call searches again.
UnitTemplate* CitizenData::Template() const {
  if (!m_template) m_template = UnitManager::Get().FindUnit(m_templateID);
  return m_template.Get();
}

UnitTemplate& CitizenData::RequireTemplate() const {
  // Called only to fill m_template; the dereference below throws if it is still null.
  Template();
  return *m_template;
}

std::string CitizenData::DisplayName() const {
  const UnitTemplate* unit = Template();
  return unit && unit->DisplayName() ? unit->DisplayName()->Text() : std::string();
}

int32_t CitizenData::BaseMaxHP() const {
  return RequireTemplate().GetMaxHealth(m_currentLevel);
}

FixedValue CitizenData::BaseRange() const {
  return RequireTemplate().MaxAttackRange;
}

// --- Quests ---

void CitizenData::ClearCurrentQuest() {
  CurrentQuestID = 0;
  SetQuestCompleted(false);
}

// A completed quest also blocks a new one, because its id stays set until ClearCurrentQuest or
// FindNextQuest resets it.
void CitizenData::CheckForNewQuest(GameInstance& a_game) {
  if (CurrentQuestID < 1) FindNextQuest(a_game);
}

// Takes the first quest, in the order of QuestsOf, that the level allows and that is not
// completed. At level 5, with quests for levels 3 (completed), 5 and 8, it grants the one for
// level 5. Without challenge data, no quest counts as completed.
void CitizenData::FindNextQuest(GameInstance& a_game) {
  ClearCurrentQuest();
  const TownDataTemplate* level = TownDataManager::Get().FindTownData(a_game.PlayerTown->TownLevel());
  if (!level || level->m_maxQuestsDisplayed == 0) return;
  const ChallengeData* challenges = a_game.Player->Data->Challenges.Get();
  for (const Ref<QuestTemplate>& quest : QuestManager::QuestsOf(m_templateID)) {
    if (quest->Level > m_currentLevel || (challenges && challenges->HasCompletedQuest(quest->TemplateID))) continue;
    // Set before the town is told, so that the town sees the new quest in this record.
    CurrentQuestID = quest->TemplateID;
    a_game.PlayerTown->OnCitizenGrantedQuest(*this);
    return;
  }
}

// --- Levels ---

void CitizenData::LevelUp(GameInstance& a_game) {
  // This limit applies here only; SetLevel accepts higher levels. Tokens and gold are neither
  // checked nor taken by this method.
  if (m_currentLevel >= CITIZEN_MAX_LEVEL) return;
  AnalyticsPort::Get().TokenUpgraded(m_templateID, a_game.Player->GoldBalance(), m_currentLevel + 1);
  AnalyticsPort::Get().PostMarketingEvent("TokenUpgrade", {m_templateID, m_currentLevel + 1});
  SetLevel(m_currentLevel + 1, a_game);
}

// Stores any level, but only a rise is told to the missions and can grant a quest. A lower or
// equal level is set silently.
void CitizenData::SetLevel(int32_t a_level, GameInstance& a_game) {
  const int32_t oldLevel = std::exchange(m_currentLevel, a_level);
  if (oldLevel >= a_level) return;
  TellMissions({New<MissionCitizenLevelUpgradeData>(m_templateID, oldLevel, a_level),
                New<MissionRarityData>(RequireTemplate().Rarity)},
               ToldTo::Missions);
  // Must follow the level change, since FindNextQuest compares quests with m_currentLevel.
  CheckForNewQuest(a_game);
}

int32_t CitizenData::GetRewardTokensToLevelUp() const {
  return RequireTemplate().GetRewardTokensToLevelUp(m_currentLevel);
}
int32_t CitizenData::GetCurrencyCostToLevelUp() const {
  return RequireTemplate().GetCurrencyCostToLevelUp(m_currentLevel);
}
int32_t CitizenData::GetExperienceEarnedOnLevelUp() const {
  return RequireTemplate().GetExperienceEarnedOnLevelUp(m_currentLevel);
}

// The result is negative if tokens are missing: 30 tokens with 50 needed give -20. It is also -1
// if the rarity is NONE or has no level info.
int32_t CitizenData::GetTokensLeftAfterNextLevelUp() const {
  const Enums::RARITY rarity = RequireTemplate().Rarity;
  if (rarity == Enums::RARITY::NONE) return -1;
  const LevelInfoTemplate* levels = LevelInfoManager::Get().FindCitizenLevelInfo(rarity);
  return levels ? CutToInt32(int64_t{m_rewardTokens} - levels->RewardTokenCountForLevel(m_currentLevel + 1)) : -1;
}

// --- Tokens ---

void CitizenData::ModifyTokenAmount(int32_t a_amount, PurchaseInfo* a_info, bool a_updateLedger) {
  // An amount of 0 raises no event and makes no ledger entry. The sum is formed in 64 bits because
  // signed 32-bit overflow is undefined.
  if (a_amount != 0) SetTokenAmount(CutToInt32(int64_t{m_rewardTokens} + a_amount), a_info, a_updateLedger);
}

void CitizenData::SetTokenAmount(int32_t a_amount, PurchaseInfo* a_info, bool a_updateLedger) {
  // The ledger takes the change, not the new balance, so the difference must be computed before
  // SetTokenCount overwrites the old count. Going from 30 to 45 records 15.
  const int32_t delta = CutToInt32(int64_t{a_amount} - m_rewardTokens);
  SetTokenCount(a_amount);
  if (a_updateLedger) LedgerResourceTokenTransaction(delta, a_info);
}

// Bypasses the ledger. Subscribers are called even if the count stays the same, and they already
// see the new value in RewardTokens.
void CitizenData::SetTokenCount(int32_t a_count) {
  m_rewardTokens = a_count;
  TokenChangedEvent.Raise(a_count);
}

void CitizenData::LedgerResourceTokenTransaction(int32_t a_delta, PurchaseInfo* a_info) {
  QorvCurrencyManager* currencies = QorvCurrencyManager::Instance();
  // The check of Template() keeps RequireTemplate below from throwing; without a template the
  // change is just not recorded.
  if (!currencies || !a_info || !Template()) return;
  currencies->LedgerResourceTokenChange(RequireTemplate().TokenResourceID(), a_delta, *a_info);
}

// --- Crystals ---

CrystalInstance* CitizenData::GetCrystalInSlot(int32_t a_slot) const {
  return CrystalSlotData->GetCrystalInSlot(a_slot);
}

// Empty slots and crystals whose primary modifier the unit cannot use add nothing. Usable crystals
// of levels 1 and 4 score 10 + 13 = 23. The template is only required once a crystal is found, so
// a unit without crystals scores 0 even if its template does not exist.
FixedValue CitizenData::CalculateCrystalScore() const {
  FixedValue score;
  for (const Ref<CrystalInstance>& crystal : CrystalSlotData->CrystalSlots()) {
    if (!crystal || !RequireTemplate().CanUseCrystalPrimaryModifier(*crystal)) continue;
    score += FULL_SLOT_SCORE + FixedValue(crystal->Level - 1);
  }
  return score;
}

}  // namespace qorv
