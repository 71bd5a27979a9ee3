// One citizen (unit) that the player owns. CitizenInstance represents it in a running game.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/events/Event.h"
#include "foundation/math/FixedValue.h"

namespace qorv {

class CrystalInstance;
class CrystalSlotData;
class DateTime;
class GameInstance;
class PurchaseInfo;
class QSJsonReader;
class UnitTemplate;

class CitizenData : public Object {
  QORV_TYPE(CitizenData, Object)
 public:
  enum class CitizenFlags : int32_t { None = 0, New = 1, QuestCompleted = 2 };
  static constexpr int32_t CITIZEN_MAX_LEVEL = 50;
  static constexpr FixedValue FULL_SLOT_SCORE{10};

  CitizenData();
  CitizenData(int32_t a_templateID, int32_t a_level);  // sets the flag New
  explicit CitizenData(QSJsonReader& a_reader);
  CitizenData(const CitizenData& a_copy);  // shares the crystals and the subscribers
  ~CitizenData() override;
  Ref<CitizenData> Clone() const { return New<CitizenData>(*this); }
  void OnDeserialized();

  int32_t TemplateID() const { return m_templateID; }
  int32_t Level() const { return m_currentLevel; }
  int32_t RewardTokens() const { return m_rewardTokens; }
  bool QuestCompleted() const { return Has(CitizenFlags::QuestCompleted); }
  void SetQuestCompleted(bool a_value) { SetFlag(CitizenFlags::QuestCompleted, a_value); }
  bool IsNew() const { return Has(CitizenFlags::New); }
  void SetIsNew(bool a_value) { SetFlag(CitizenFlags::New, a_value); }
  UnitTemplate* Template() const;  // null if the template does not exist
  std::string DisplayName() const;
  int32_t BaseMaxHP() const;
  FixedValue BaseRange() const;

  // --- Quests ---
  bool HasQuest() const { return CurrentQuestID >= 1 && !QuestCompleted(); }
  void ClearCurrentQuest();
  void CheckForNewQuest(GameInstance& a_game);
  void FindNextQuest(GameInstance& a_game);  // clears the current quest even if no other follows

  // --- Levels ---
  void LevelUp(GameInstance& a_game);
  void SetLevel(int32_t a_level, GameInstance& a_game);
  int32_t GetRewardTokensToLevelUp() const;
  int32_t GetCurrencyCostToLevelUp() const;
  int32_t GetExperienceEarnedOnLevelUp() const;
  int32_t GetTokensLeftAfterNextLevelUp() const;
  bool HasTokensToLevelUp() const { return m_rewardTokens >= GetRewardTokensToLevelUp(); }
  void CatchUp(const DateTime& /*a_time*/, float /*a_elapsedSeconds*/) {}

  // --- Tokens; the ledger is only updated if the purchase info is not null ---
  void ModifyTokenAmount(int32_t a_amount, PurchaseInfo* a_info, bool a_updateLedger);
  void SetTokenAmount(int32_t a_amount, PurchaseInfo* a_info, bool a_updateLedger);
  void SetTokenCount(int32_t a_count);
  void LedgerResourceTokenTransaction(int32_t a_delta, PurchaseInfo* a_info);

  // --- Crystals ---
  CrystalInstance* GetCrystalInSlot(int32_t a_slot) const;
  FixedValue CalculateCrystalScore() const;

  int32_t CurrentQuestID = 0;  // less than 1 without a quest
  Ref<qorv::CrystalSlotData> CrystalSlotData;
  Event<int32_t> TokenChangedEvent;

 private:
  bool Has(CitizenFlags a_flag) const { return (int32_t(m_flags) & int32_t(a_flag)) != 0; }
  void SetFlag(CitizenFlags a_flag, bool a_value);
  UnitTemplate& RequireTemplate() const;  // throws if the template does not exist

  int32_t m_templateID = 0;
  int32_t m_currentLevel = 1;
  int32_t m_rewardTokens = 0;
  CitizenFlags m_flags = CitizenFlags::None;
  mutable Ref<UnitTemplate> m_template;
};
QORV_ENUM(CitizenData::CitizenFlags)

}  // namespace qorv
