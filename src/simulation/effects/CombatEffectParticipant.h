// The input of a chain of effects: data objects for source and target, positions, times, modifiers, and the targets
// that were hit. Data is looked up by its exact class, and the object that was added first counts. Several participants
// may share an object, and then all see its changes.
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

  // Use this function for all data in battles, so that it can be forwarded.
  void AddCombatEffectData(Ref<CombatEffectData> a_data);

  // The clone has all data, but does not forward any of it.
  Ref<ServerShared::EventParticipant> Clone() const override;
  // Returns a new participant that shares the data to be forwarded. Used for each target that an effect selects.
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
