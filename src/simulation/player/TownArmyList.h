// The seats of an army. Each contains the template id of a citizen; ids below 1 mean an empty seat. The derived classes
// are armies for a single battle: with fixed citizens, without exhausted ones, or from a replay.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "foundation/events/Event.h"
#include "simulation/player/ITemplateSlotContainer.h"

namespace qorv {

class CitizenData;
class PlayerData;
class PlayerExhaustionData;
class QSJsonReader;

class TownArmyList : public Object, public ITemplateSlotContainer {
  QORV_TYPE(TownArmyList, Object)
 public:
  using Seats = std::vector<int32_t>;
  using Citizens = std::vector<Ref<CitizenData>>;

  TownArmyList() = default;
  explicit TownArmyList(int32_t a_seatCount) : m_occupantIDs(static_cast<size_t>(a_seatCount)) {}
  explicit TownArmyList(Seats a_ids) : m_occupantIDs(std::move(a_ids)) {}
  // Copies the seats, but not the subscribers.
  TownArmyList(const TownArmyList& a_copy) : Object(a_copy), m_occupantIDs(a_copy.m_occupantIDs) {}
  explicit TownArmyList(QSJsonReader& a_reader);

  int32_t NumSeats() const { return static_cast<int32_t>(m_occupantIDs.size()); }
  int32_t GetSlotCount() const override { return NumSeats(); }
  int32_t FindOccupant(int32_t a_id) const override;
  int32_t GetOccupant(int32_t a_slot) const override;
  int32_t OccupantCount() const;
  int32_t EmptySeats() const { return NumSeats() - OccupantCount(); }
  void EmptySeat(int32_t a_slot);
  bool IsAlreadyInArmy(int32_t a_id) const { return FindOccupant(a_id) != -1; }

  bool IsSlotLocked(int32_t /*a_slot*/) const override { return false; }
  // Returns false if a_id already has a seat. For this reason a_id 0 cannot empty a seat while another one is empty.
  bool ReplaceOccupant(int32_t a_slot, int32_t a_id) override;
  bool SwapSlottedOccupant(int32_t a_slot1, int32_t a_slot2) override;
  virtual bool IsListValid() const { return true; }
  virtual bool IsCitizenIDValid(int32_t /*a_id*/) const { return true; }
  virtual void AutoFillSeats(const Citizens& a_citizens);

  Seats m_occupantIDs;
  Event<const Seats&> OnListUpdated;
};

class TownArmyLockedList final : public TownArmyList {
  QORV_TYPE(TownArmyLockedList, TownArmyList)
 public:
  struct LockedSlot {
    int32_t m_slotIndex;
    int32_t m_citizenId;
  };

  TownArmyLockedList() = default;
  TownArmyLockedList(const TownArmyList& a_list, int32_t a_citizenId);  // locks the citizen in seat 0
  TownArmyLockedList(const TownArmyList& a_list, const Seats& a_citizenIds);

  bool IsSlotLocked(int32_t a_slot) const override;
  bool IsIdLocked(int32_t a_id) const;
  bool ReplaceOccupant(int32_t a_slot, int32_t a_id) override;
  bool SwapSlottedOccupant(int32_t a_slot1, int32_t a_slot2) override;
  void AutoFillSeats(const Citizens& a_citizens) override;

 private:
  void Lock(int32_t a_slot, int32_t a_id);

  std::vector<LockedSlot> m_lockedSlots;
};

// A copy of the player's army for a kind of exhaustion. ReplaceOccupant and SwapSlottedOccupant also change the
// player's army.
class TownArmyExhaustionList final : public TownArmyList {
  QORV_TYPE(TownArmyExhaustionList, TownArmyList)
 public:
  TownArmyExhaustionList();
  TownArmyExhaustionList(Ref<TownArmyList> a_playerList, int32_t a_exhaustionIndex, const PlayerData& a_playerData);
  ~TownArmyExhaustionList() override;

  int32_t ExhaustionIndex() const { return m_exhaustionIndex; }
  bool IsIdLocked(int32_t /*a_id*/) const { return false; }
  bool ReplaceOccupant(int32_t a_slot, int32_t a_id) override;
  bool SwapSlottedOccupant(int32_t a_slot1, int32_t a_slot2) override;
  bool IsListValid() const override;  // true if all seats are taken and nobody is exhausted
  bool IsCitizenIDValid(int32_t a_id) const override;
  void AutoFillSeats(const Citizens& a_citizens) override;

 private:
  int32_t m_exhaustionIndex = 0;
  Ref<PlayerExhaustionData> m_exhaustionData;
  Ref<TownArmyList> m_currentList;
};

class TownArmyReplayList final : public TownArmyList {
  QORV_TYPE(TownArmyReplayList, TownArmyList)
 public:
  TownArmyReplayList() = default;
  explicit TownArmyReplayList(const Citizens& a_army);

  bool IsSlotLocked(int32_t /*a_slot*/) const override { return true; }
  bool ReplaceOccupant(int32_t /*a_slot*/, int32_t /*a_id*/) override { return false; }
  void AutoFillSeats(const Citizens& /*a_citizens*/) override {}
};

}  // namespace qorv
