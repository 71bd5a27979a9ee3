/*
 * Holds safes in numbered slots, takes them from locked through unlocking to opened, and sums the
 * rewards for victories with full slots. A safe enters through AddSafe, is started by BeginUnlock,
 * may be finished by UnlockEarly, and leaves when OpenSafe gets its rewards in HandleRewards. Slot
 * status is worked out on demand from the SafeData, while m_openingSafe blocks a second opening
 * until the reply arrives. The reward classes load a manifest of amounts per star, which
 * GetRewardAmount adds up.
 */
#include "simulation/economy/safes/Locksmith.h"

#include <algorithm>

#include "foundation/json/JsonMarks.h"
#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "net/ServerActionManager.h"
#include "net/TimeUtility.h"
#include "net/server_actions/RewardActions.h"
#include "serialization/json/QSJsonReader.h"
#include "serialization/json/RecordMarks.h"
#include "simulation/economy/rewards/LootAmounts.h"
#include "simulation/economy/rewards/LootTableRewards.h"
#include "simulation/economy/safes/SafeManager.h"
#include "simulation/game/SyncedExpirationDate.h"
#include "simulation/game/SyncedTimer.h"
#include "simulation/ports/AnalyticsPort.h"
#include "simulation/ports/LoginPort.h"
#include "simulation/ports/ScreensPort.h"

namespace qorv {

QORV_DESCRIBE_ENUM(Locksmith::SlotStatus) {
  type.In<Locksmith>();
  QORV_MEMBERS(Locksmith::SlotStatus, Empty, Locked, Unlocking, Unlocked, None);
}
QORV_DESCRIBE(Locksmith) {
  type.With(New<JsonOptIn>());
  // m_openingSafe is not registered, because it only describes a request in progress.
  type.Add("m_safeSlots", &Self::m_safeSlots).InJson().With(New<MayBeNone>());
}
QORV_DESCRIBE(LocksmithFullRewardData) {
  type.With(New<JsonOptIn>());
  type.Add("m_amountGained", &Self::m_amountGained).InJson();
  type.Add("m_resetTime", &Self::m_resetTime).InJson();
}
QORV_DESCRIBE(LocksmithFullRewardManifestContainer) {
  QORV_FIELDS(Rewards, Limit);
}
QORV_DESCRIBE(LocksmithFullRewardManager) {}
QORV_DESCRIBE(LocksmithFullRewardManager::LocksmithFullRewardManifest) {
  type.In<LocksmithFullRewardManager>();
  QORV_FIELDS(m_rewards, m_limit);
}

LogSubSystem& Locksmith::SubSys = LogSubSystem::Create("Locksmith", LogLevel::All);

Locksmith::~Locksmith() = default;

Locksmith::Locksmith(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

SafeData* Locksmith::GetSafe(int32_t a_index) const {
  // The range check comes before the cast, since a negative index would become a huge size_t. The
  // slot keeps ownership, so a caller that needs the safe after RemoveSafe must hold its own Ref.
  return a_index >= 0 && a_index < MaxCapacity() ? m_safeSlots[static_cast<size_t>(a_index)].Get() : nullptr;
}

int32_t Locksmith::SafeCount() const {
  return MaxCapacity() - static_cast<int32_t>(std::ranges::count(m_safeSlots, nullptr));
}

bool Locksmith::CanUnlockSafe() const {
  // A finished safe still counts as IsUnlocking, so IsUnlocked is tested too. Otherwise a safe
  // waiting to be opened would block the next unlock.
  return std::ranges::none_of(m_safeSlots, [](const Ref<SafeData>& a_safe) {
    return a_safe && a_safe->IsUnlocking() && !a_safe->IsUnlocked();
  });
}

bool Locksmith::AddSafe(Ref<SafeData> a_safe) {
  const auto slot = std::ranges::find(m_safeSlots, nullptr);
  // A full list is not extended here; AddSafeSlot must add capacity first.
  if (slot == m_safeSlots.end()) return false;
  *slot = std::move(a_safe);
  return true;
}

bool Locksmith::RemoveSafe(int32_t a_slotNumber) {
  if (a_slotNumber < 0 || a_slotNumber >= MaxCapacity()) return false;
  // The entry is cleared, not erased, so the other safes keep their slot numbers. Clearing an
  // empty slot also returns true.
  m_safeSlots[static_cast<size_t>(a_slotNumber)] = nullptr;
  return true;
}

Locksmith::SlotStatus Locksmith::GetSlotStatus(int32_t a_slot) const {
  // GetSafe returns null both for a bad index and for an empty slot, so the range is tested first
  // to tell None from Empty.
  if (a_slot < 0 || a_slot >= MaxCapacity()) return SlotStatus::None;
  const SafeData* safe = GetSafe(a_slot);
  if (!safe) return SlotStatus::Empty;
  if (!safe->IsUnlocking()) return SlotStatus::Locked;
  return safe->IsUnlocked() ? SlotStatus::Unlocked : SlotStatus::Unlocking;
}

bool Locksmith::BeginUnlock(int32_t a_slot) {
  // The Locked status also proves that the slot holds a safe, so GetSafe can be dereferenced
  // below.
  if (!CanUnlockSafe() || GetSlotStatus(a_slot) != SlotStatus::Locked) return false;
  GetSafe(a_slot)->BeginUnlock(TimeUtility::Server());
  const auto action = New<BeginUnlockSafeAction>();
  action->m_safeSlot = a_slot;
  ServerActionManager::SendAction(action);
  ServerActionManager::PushActionsToVTSImmediately();  // the device may be suspended before the next regular batch
  return true;
}

bool Locksmith::UnlockEarly(int32_t a_slot) {
  int32_t paid = 0;
  // SafeData::UnlockEarly runs only for a safe that is still unlocking. If it fails, no action is
  // sent; if it succeeds, paid goes into the action.
  if (GetSlotStatus(a_slot) != SlotStatus::Unlocking || !GetSafe(a_slot)->UnlockEarly(paid)) return false;
  const auto action = New<UnlockSafeEarlyAction>();
  action->m_safeSlot = a_slot;
  action->m_paidAmount = paid;
  action->m_handleID = LoginPort::Get().HandleID();
  ServerActionManager::SendAction(action);
  return true;
}

void Locksmith::OpenSafe(int32_t a_slot, const std::function<void()>& a_prepView, CrateData::RewardHandler a_event) {
  // This Ref keeps the safe alive after HandleRewards has cleared its slot.
  const Ref<SafeData> safe{GetSafe(a_slot)};
  if (m_openingSafe || !safe) return;
  ScreensPort::Get().StartLoadTimer("OpenSafe");
  const bool opensAtOnce = safe->AmountsTemplate()->m_unlockTime < 1;
  if (opensAtOnce) BeginUnlock(a_slot);  // fails while another safe is unlocking; this one can be opened anyway
  // A safe with an unlock time of 1 or more must have finished. Otherwise listeners and the caller
  // get null, and m_openingSafe stays false so that a later attempt is possible.
  if (!opensAtOnce && GetSlotStatus(a_slot) != SlotStatus::Unlocked) {
    SafeOpened.Raise(nullptr);
    if (a_event) a_event(nullptr);
    return;
  }
  if (a_prepView) a_prepView();
  // Measured before the request, so the time spent waiting for the reply is not included.
  const TimeSpan waited = safe->GetTimeSinceFinished();
  m_openingSafe = true;
  if (safe->Template && !safe->Template->IsMeteorSafe()) {
    ScreensPort::Get().OpenSafePreview(static_cast<int32_t>(safe->Template->OpenSafePrefabType));
  }
  // The callback holds Refs to this object and to the safe, so both outlive the wait.
  // HandleRewards runs before a_event, which therefore sees the slot already cleared on success.
  safe->GetRewards(CrateStorageLocation::Locksmith, a_slot,
                   [self = Ref<Locksmith>(this), a_slot, safe, waited, a_event](LootTableRewards* a_rewards) {
                     self->HandleRewards(a_slot, *safe, waited, a_rewards);
                     if (a_event) a_event(a_rewards);
                   });
}

void Locksmith::HandleRewards(int32_t a_slot, SafeData& a_safe, TimeSpan a_waited, LootTableRewards* a_rewards) {
  // Reset before SafeOpened is raised, so a listener can open another safe at once.
  m_openingSafe = false;
  if (a_rewards) {
    AnalyticsPort::Get().SafeOpen(a_safe.TemplateID, static_cast<int32_t>(a_safe.UnlockEarlyTime().TotalSeconds()),
                                  static_cast<int32_t>(a_waited.TotalSeconds()));
    // On failure this is skipped: the safe stays in its slot and can be opened again.
    RemoveSafe(a_slot);
    a_safe.SafeRewarded();
  } else {
    ScreensPort::Get().CloseSafeOpen();
  }
  SafeOpened.Raise(a_rewards);
  ScreensPort::Get().EndLoadTimer("OpenSafe");
}

// --- LocksmithFullRewardData ---

LocksmithFullRewardData::LocksmithFullRewardData() : m_resetTime(New<SyncedExpirationDate>()) {}
LocksmithFullRewardData::~LocksmithFullRewardData() = default;
// Delegates to the default constructor so that m_resetTime exists before the record is read.
LocksmithFullRewardData::LocksmithFullRewardData(QSJsonReader& a_reader) : LocksmithFullRewardData() {
  a_reader.ReadRecord(*this);
}
TimeSpan LocksmithFullRewardData::TimeToReset() const {
  return m_resetTime->GetRemainingTime();
}

bool LocksmithFullRewardManager::LocksmithFullRewardManifest::InitFromAsset(TemplateObject* a_asset) {
  const auto* container = As<LocksmithFullRewardManifestContainer>(a_asset);
  if (!container) return false;
  m_rewards = container->Rewards;
  m_limit = container->Limit;
  return true;
}

LocksmithFullRewardManager::LocksmithFullRewardManager() {
  InitializeManager();
}
LocksmithFullRewardManager::~LocksmithFullRewardManager() = default;

void LocksmithFullRewardManager::InitializeManager() {
  Manifest = LoadManifestJSON<LocksmithFullRewardManifest>(LOCKSMITH_FULL_REWARD_MANIFEST_TID);
}

int32_t LocksmithFullRewardManager::GetRewardAmount(int32_t a_stars) const {
  int32_t amount = 0;
  if (!Manifest) return amount;
  // The size is cast to int32_t before subtracting, so an empty list gives -1 and the loop does
  // not run. Negative stars also give 0.
  const int32_t last = std::min(a_stars, static_cast<int32_t>(Manifest->m_rewards.size()) - 1);
  // With rewards of 10, 20 and 30, one star gives 10 + 20 = 30, and five stars are capped at the
  // last entry and give 60. The limit is not applied here.
  for (int32_t i = 0; i <= last; ++i) amount += Manifest->m_rewards[static_cast<size_t>(i)];
  return amount;
}

}  // namespace qorv
