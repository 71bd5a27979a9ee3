// The player's slots for safes. Only one safe can be unlocking at a time.
#pragma once

#include <functional>
#include <vector>

#include "simulation/economy/safes/CrateData.h"
#include "simulation/game/CoreManager.h"

namespace qorv {

class SyncedExpirationDate;

class Locksmith : public Object {
  QORV_TYPE(Locksmith, Object)
 public:
  enum class SlotStatus : int32_t { Empty, Locked, Unlocking, Unlocked, None };
  static LogSubSystem& SubSys;

  explicit Locksmith(int32_t a_numSafeSlots = 0) : m_safeSlots(static_cast<size_t>(a_numSafeSlots)) {}
  explicit Locksmith(QSJsonReader& a_reader);
  ~Locksmith() override;

  SafeData* GetSafe(int32_t a_index) const;  // null if the slot is empty or does not exist
  int32_t MaxCapacity() const { return static_cast<int32_t>(m_safeSlots.size()); }
  int32_t SafeCount() const;
  bool IsFull() const { return SafeCount() >= MaxCapacity(); }
  bool CanUnlockSafe() const;
  bool IsOpeningSafe() const { return m_openingSafe; }  // true while waiting for the response of the server
  void AddSafeSlot() { m_safeSlots.push_back(nullptr); }
  bool AddSafe(Ref<SafeData> a_safe);  // uses the first empty slot
  bool RemoveSafe(int32_t a_slotNumber);
  SlotStatus GetSlotStatus(int32_t a_slot) const;  // None if there is no such slot

  bool BeginUnlock(int32_t a_slot);
  bool UnlockEarly(int32_t a_slot);
  // a_prepView is called if the safe can be opened. a_event receives the rewards, or null on failure. Neither is called
  // if the slot is empty or another safe is being opened.
  void OpenSafe(int32_t a_slot, const std::function<void()>& a_prepView, CrateData::RewardHandler a_event);

  Event<LootTableRewards*> SafeOpened;  // raised for any safe; null: opening failed

 private:
  void HandleRewards(int32_t a_slot, SafeData& a_safe, TimeSpan a_waited, LootTableRewards* a_rewards);

  std::vector<Ref<SafeData>> m_safeSlots;
  bool m_openingSafe = false;
};
QORV_ENUM(Locksmith::SlotStatus)

// The amount that the player has received for victories while all slots were full.
class LocksmithFullRewardData : public Object {
  QORV_TYPE(LocksmithFullRewardData, Object)
 public:
  LocksmithFullRewardData();
  explicit LocksmithFullRewardData(QSJsonReader& a_reader);
  ~LocksmithFullRewardData() override;
  int32_t AmountGained() const { return m_amountGained; }
  TimeSpan TimeToReset() const;

 private:
  int32_t m_amountGained = 0;
  Ref<SyncedExpirationDate> m_resetTime;
};

// The asset with the rewards for victories while all slots are full.
class LocksmithFullRewardManifestContainer : public TemplateObject {
  QORV_TYPE(LocksmithFullRewardManifestContainer, TemplateObject)
 public:
  std::vector<int32_t> Rewards;
  int32_t Limit = 0;
};

class LocksmithFullRewardManager : public ManagerOf<LocksmithFullRewardManager> {
  QORV_TYPE(LocksmithFullRewardManager, CoreManager)
 public:
  static constexpr int32_t LOCKSMITH_FULL_REWARD_MANIFEST_TID = 695498302;

  class LocksmithFullRewardManifest : public CoreManifest {
    QORV_TYPE(LocksmithFullRewardManifest, CoreManifest)
   public:
    bool InitFromAsset(TemplateObject* a_asset) override;
    std::vector<int32_t> m_rewards;  // index: stars; the reward is the sum up to the earned stars
    int32_t m_limit = 0;
  };

  LocksmithFullRewardManager();
  ~LocksmithFullRewardManager() override;
  void InitializeManager() override;

  int32_t Limit() const { return Manifest ? Manifest->m_limit : 0; }
  int32_t GetRewardAmount(int32_t a_stars) const;

  Ref<LocksmithFullRewardManifest> Manifest;
};

}  // namespace qorv
