// What one chain of effects works on: records of its source and target, positions, times, modifiers and whom it
// reached. Effects get no other input. Records are looked up by their exact class and the one added first counts;
// several participants may share a record, and all see its changes.
#pragma once

#include <cstdint>
#include <string>
#include <typeinfo>
#include <vector>

#include "simulation/economy/rules/GameEventParticipant.h"
#include "simulation/effects/CombatEffectData.h"

namespace qorv {

class CombatEffectParticipant : public GameEventParticipant {
  QORV_TYPE(CombatEffectParticipant, GameEventParticipant)
 public:
  CombatEffectParticipant(int32_t a_effectID, GameInstance* a_game);

  int32_t EffectID() const { return m_effectID; }

  // Every record of a battle comes in here.
  void AddCombatEffectData(Ref<CombatEffectData> a_data);

  // All records, but forwards none of them.
  Ref<ServerShared::EventParticipant> Clone() const override;
  // Only the records that are forwarded: for each target that an effect selects.
  Ref<CombatEffectParticipant> CreateBranchParticipant() const;

  template <class T>
  T* GetForwardedDataByType() const {
    for (const Ref<CombatEffectData>& data : m_combatDataToForward) {
      if (typeid(*data) == typeid(T)) return static_cast<T*>(data.Get());
    }
    return nullptr;
  }

 private:
  int32_t m_effectID;
  std::vector<Ref<CombatEffectData>> m_combatDataToForward;
};

}  // namespace qorv
