// Crates that the player has got, and safes, which wait in the locksmith's slots and have to be unlocked. The game
// server rolls what is inside; the reply is granted here.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "foundation/events/Event.h"
#include "foundation/time/TimeSpan.h"
#include "simulation/economy/missions/MissionEvents.h"
#include "simulation/economy/safes/CrateStorageLocation.h"

namespace qorv {

class DateTime;
class LogSubSystem;
class LootAmountsTemplate;
class QSJsonReader;
class SafeTemplate;
class SyncedTimer;

class CrateData : public Object {
  QORV_TYPE(CrateData, Object)
 public:
  using StorageLocation = CrateStorageLocation;
  using RewardHandler = std::function<void(LootTableRewards*)>;  // none: there was nothing
  static LogSubSystem& SubSys;

  CrateData();
  CrateData(const SafeTemplate& a_template, int32_t a_rank);
  CrateData(int32_t a_safeTemplateID, int32_t a_amountID);
  explicit CrateData(QSJsonReader& a_reader);
  ~CrateData() override;

  virtual void FindTemplates();  // after reading
  virtual MissionLootData::LootType LootType() const { return MissionLootData::LootType::CRATE; }
  LootAmountsTemplate* AmountsTemplate() const;  // empty when the content has none

  // The handler hears of this roll only, after those of OnLootRewarded.
  void GetRewards(StorageLocation a_location, int32_t a_slotNum, RewardHandler a_event, bool a_csrReport = false);
  void OnGetRewardResponse(LootTableRewards* a_rewards, StorageLocation a_location);
  void ProcessLootRewards(LootTableRewards& a_lootRewards, StorageLocation a_location);

  int32_t TemplateID = 0;
  int32_t AmountID = 1;
  int32_t Level = 1;
  Ref<SafeTemplate> Template;  // may be none
  std::string TransactionRef;  // of the purchase; empty for rewards
  std::string Sku;
  Event<LootTableRewards*> OnLootRewarded;

 private:
  mutable Ref<LootAmountsTemplate> m_amountsTemplate;
};

class SafeData : public CrateData {
  QORV_TYPE(SafeData, CrateData)
 public:
  SafeData();
  SafeData(const SafeTemplate& a_template, int32_t a_rank);
  explicit SafeData(QSJsonReader& a_reader);
  ~SafeData() override;

  void FindTemplates() override;
  MissionLootData::LootType LootType() const override { return MissionLootData::LootType::SAFE; }

  bool IsUnlocking() const { return UnlockTimer != nullptr; }  // also once that is over
  bool IsUnlocked() const;
  bool IsUnlocked(float a_threshold) const;  // or will be in so many seconds
  bool IsUnlocked(const DateTime& a_when) const;
  void BeginUnlock(const DateTime& a_startTime);
  // Pays for the rest of the time. False when there is none, or the player lacks the money.
  bool UnlockEarly(int32_t& a_paidAmount);
  int32_t GetRemainingCost(const DateTime& a_currentTime) const;
  void ForceUnlockComplete();
  int32_t GetIcon() const;
  void SafeRewarded() { SafeOpened.Raise(); }
  TimeSpan GetTimeSinceFinished() const;
  std::string GetTimeRemaining() const;
  int32_t GetTimeRemainingInSeconds() const;
  TimeSpan UnlockEarlyTime() const { return m_unlockEarlyTime; }

  static Event<> SafeOpened;  // any safe of the locksmith
  Ref<SyncedTimer> UnlockTimer;
  bool Opened = false;

 private:
  TimeSpan m_unlockEarlyTime;
};

}  // namespace qorv
