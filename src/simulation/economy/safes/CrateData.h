// Crates, and safes, which have to be unlocked in a slot of the locksmith first. The game server rolls the contents.
// The client grants the rewards of the response.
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
enum class ToldTo;

class CrateData : public Object {
  QORV_TYPE(CrateData, Object)
 public:
  using StorageLocation = CrateStorageLocation;
  using RewardHandler = std::function<void(LootTableRewards*)>;  // null if there were no rewards
  static LogSubSystem& SubSys;

  CrateData();
  CrateData(const SafeTemplate& a_template, int32_t a_rank);
  CrateData(int32_t a_safeTemplateID, int32_t a_amountID);
  explicit CrateData(QSJsonReader& a_reader);
  ~CrateData() override;

  virtual void FindTemplates();  // called after reading the record
  virtual MissionLootData::LootType LootType() const { return MissionLootData::LootType::CRATE; }
  LootAmountsTemplate* AmountsTemplate() const;  // never null; empty if the content has none

  // Requests the contents from the server. a_event is only called for the response to this request, after the
  // subscribers of OnLootRewarded. It is not called if the response is lost.
  void GetRewards(StorageLocation a_location, int32_t a_slotNum, RewardHandler a_event, bool a_csrReport = false);
  void OnGetRewardResponse(LootTableRewards* a_rewards, StorageLocation a_location);
  void ProcessLootRewards(LootTableRewards& a_lootRewards, StorageLocation a_location);
  // Notifies the player's missions of an opened safe or crate. a_safe may be null.
  static void TellOpened(const SafeTemplate* a_safe, MissionLootData::LootType a_type, StorageLocation a_location,
                         ToldTo a_whom);

  int32_t TemplateID = 0;
  int32_t AmountID = 1;
  int32_t Level = 1;
  Ref<SafeTemplate> Template;  // null if unknown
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

  bool IsUnlocking() const { return UnlockTimer != nullptr; }  // stays true after the time is over
  bool IsUnlocked() const;
  bool IsUnlocked(float a_threshold) const;  // true if it will be unlocked in a_threshold seconds
  bool IsUnlocked(const DateTime& a_when) const;
  void BeginUnlock(const DateTime& a_startTime);
  // Pays TP for the remaining time. Returns false if the safe is not being unlocked or the player has not enough TP.
  bool UnlockEarly(int32_t& a_paidAmount);
  int32_t GetRemainingCost(const DateTime& a_currentTime) const;
  void ForceUnlockComplete();
  int32_t GetIcon() const;
  void SafeRewarded() { SafeOpened.Raise(); }
  TimeSpan GetTimeSinceFinished() const;
  std::string GetTimeRemaining() const;
  int32_t GetTimeRemainingInSeconds() const;
  TimeSpan UnlockEarlyTime() const { return m_unlockEarlyTime; }

  static Event<> SafeOpened;  // raised for each safe that the locksmith has opened
  Ref<SyncedTimer> UnlockTimer;
  bool Opened = false;

 private:
  TimeSpan m_unlockEarlyTime;
};

}  // namespace qorv
