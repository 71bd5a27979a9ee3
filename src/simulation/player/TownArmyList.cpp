#include "simulation/player/TownArmyList.h"

#include <algorithm>

#include "foundation/json/JsonMarks.h"
#include "foundation/types/Describe.h"
#include "serialization/json/QSJsonReader.h"
#include "simulation/player/CitizenData.h"
#include "simulation/player/PlayerData.h"
#include "simulation/player/PlayerExhaustionData.h"

namespace qorv {

QORV_DESCRIBE(TownArmyList) {
  type.Namespace("QorvSim.Common");
  type.Implements<ITemplateSlotContainer>();
  type.With(New<JsonOptIn>());
  type.Add("m_occupantIDs", &Self::m_occupantIDs).InJson();
}
QORV_DESCRIBE(TownArmyLockedList) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(TownArmyExhaustionList) {
  type.Namespace("QorvSim.Common");
}
QORV_DESCRIBE(TownArmyReplayList) {
  type.Namespace("QorvSim.Common");
}

// --- TownArmyList ---

TownArmyList::TownArmyList(QSJsonReader& a_reader) {
  a_reader.ReadRecord(*this);
}

int32_t TownArmyList::FindOccupant(int32_t a_id) const {
  const auto found = std::ranges::find(m_occupantIDs, a_id);
  return found == m_occupantIDs.end() ? -1 : static_cast<int32_t>(found - m_occupantIDs.begin());
}

int32_t TownArmyList::GetOccupant(int32_t a_slot) const {
  return a_slot >= 0 && a_slot < NumSeats() ? m_occupantIDs[static_cast<size_t>(a_slot)] : -1;
}

int32_t TownArmyList::OccupantCount() const {
  return static_cast<int32_t>(std::ranges::count_if(m_occupantIDs, [](int32_t a_id) { return a_id > 0; }));
}

void TownArmyList::EmptySeat(int32_t a_slot) {
  if (a_slot >= 0 && a_slot < NumSeats()) m_occupantIDs[static_cast<size_t>(a_slot)] = 0;
}

bool TownArmyList::ReplaceOccupant(int32_t a_slot, int32_t a_id) {
  if (IsAlreadyInArmy(a_id) || a_slot < 0 || a_slot >= NumSeats()) return false;
  m_occupantIDs[static_cast<size_t>(a_slot)] = a_id;
  OnListUpdated.Raise(m_occupantIDs);
  return true;
}

bool TownArmyList::SwapSlottedOccupant(int32_t a_slot1, int32_t a_slot2) {
  std::swap(m_occupantIDs.at(static_cast<size_t>(a_slot1)), m_occupantIDs.at(static_cast<size_t>(a_slot2)));
  OnListUpdated.Raise(m_occupantIDs);
  return true;
}

void TownArmyList::AutoFillSeats(const Citizens& a_citizens) {
  size_t seat = 0;
  for (const Ref<CitizenData>& citizen : a_citizens) {
    if (!citizen) continue;
    if (seat == m_occupantIDs.size()) return;
    m_occupantIDs[seat++] = citizen->TemplateID();
  }
}

// --- TownArmyLockedList ---

TownArmyLockedList::TownArmyLockedList(const TownArmyList& a_list, int32_t a_citizenId) : TownArmyList(a_list) {
  Lock(0, a_citizenId);
}

TownArmyLockedList::TownArmyLockedList(const TownArmyList& a_list, const Seats& a_citizenIds) : TownArmyList(a_list) {
  const int32_t count = std::min(static_cast<int32_t>(a_citizenIds.size()), NumSeats());
  for (int32_t slot = 0; slot < count; ++slot) Lock(slot, a_citizenIds[static_cast<size_t>(slot)]);
}

// A citizen who already has seat 0 is not moved.
void TownArmyLockedList::Lock(int32_t a_slot, int32_t a_id) {
  m_lockedSlots.push_back({a_slot, a_id});
  if (a_slot >= NumSeats()) return;
  const int32_t seat = FindOccupant(a_id);
  int32_t& locked = m_occupantIDs[static_cast<size_t>(a_slot)];
  if (seat == -1) {
    locked = a_id;
  } else if (seat > 0) {
    std::swap(locked, m_occupantIDs[static_cast<size_t>(seat)]);
  }
}

bool TownArmyLockedList::IsSlotLocked(int32_t a_slot) const {
  return std::ranges::any_of(m_lockedSlots, [&](const LockedSlot& a_lock) { return a_lock.m_slotIndex == a_slot; });
}

bool TownArmyLockedList::IsIdLocked(int32_t a_id) const {
  return std::ranges::any_of(m_lockedSlots, [&](const LockedSlot& a_lock) { return a_lock.m_citizenId == a_id; });
}

bool TownArmyLockedList::ReplaceOccupant(int32_t a_slot, int32_t a_id) {
  return !IsSlotLocked(a_slot) && TownArmyList::ReplaceOccupant(a_slot, a_id);
}

bool TownArmyLockedList::SwapSlottedOccupant(int32_t a_slot1, int32_t a_slot2) {
  return !IsSlotLocked(a_slot1) && !IsSlotLocked(a_slot2) && TownArmyList::SwapSlottedOccupant(a_slot1, a_slot2);
}

void TownArmyLockedList::AutoFillSeats(const Citizens& a_citizens) {
  int32_t seat = 0;
  for (const Ref<CitizenData>& citizen : a_citizens) {
    while (IsSlotLocked(seat)) ++seat;
    if (seat >= NumSeats()) return;
    if (!citizen || IsIdLocked(citizen->TemplateID())) continue;
    m_occupantIDs[static_cast<size_t>(seat++)] = citizen->TemplateID();
  }
}

// --- TownArmyExhaustionList ---

TownArmyExhaustionList::TownArmyExhaustionList() = default;
TownArmyExhaustionList::~TownArmyExhaustionList() = default;

TownArmyExhaustionList::TownArmyExhaustionList(Ref<TownArmyList> a_playerList, int32_t a_exhaustionIndex,
                                               const PlayerData& a_playerData)
    : TownArmyList(*a_playerList),
      m_exhaustionIndex(a_exhaustionIndex),
      m_exhaustionData(a_playerData.PlayerExhaustionData),
      m_currentList(std::move(a_playerList)) {}

bool TownArmyExhaustionList::ReplaceOccupant(int32_t a_slot, int32_t a_id) {
  return m_currentList->ReplaceOccupant(a_slot, a_id) && TownArmyList::ReplaceOccupant(a_slot, a_id);
}

bool TownArmyExhaustionList::SwapSlottedOccupant(int32_t a_slot1, int32_t a_slot2) {
  m_currentList->SwapSlottedOccupant(a_slot1, a_slot2);
  return TownArmyList::SwapSlottedOccupant(a_slot1, a_slot2);
}

bool TownArmyExhaustionList::IsListValid() const {
  return std::ranges::all_of(m_occupantIDs, [&](int32_t a_id) { return a_id > 0 && IsCitizenIDValid(a_id); });
}

bool TownArmyExhaustionList::IsCitizenIDValid(int32_t a_id) const {
  return !m_exhaustionData || !m_exhaustionData->IsInstanceExhausted(a_id, m_exhaustionIndex);
}

void TownArmyExhaustionList::AutoFillSeats(const Citizens& a_citizens) {
  auto next = a_citizens.begin();
  for (int32_t& seat : m_occupantIDs) {
    if (seat > 0) continue;
    next = std::find_if(next, a_citizens.end(), [&](const Ref<CitizenData>& a_citizen) {
      return a_citizen && !IsAlreadyInArmy(a_citizen->TemplateID()) && IsCitizenIDValid(a_citizen->TemplateID());
    });
    if (next == a_citizens.end()) return;
    seat = (*next++)->TemplateID();
  }
}

// --- TownArmyReplayList ---

TownArmyReplayList::TownArmyReplayList(const Citizens& a_army) {
  for (const Ref<CitizenData>& citizen : a_army) m_occupantIDs.push_back(citizen->TemplateID());
}

}  // namespace qorv
