#include "simulation/effects/CombatEffectParticipant.h"

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"

namespace qorv {

[[maybe_unused]] static LogSubSystem& s_effectLog = LogSubSystem::Create("CombatEffect", LogLevel::All);

QORV_DESCRIBE(CombatEffectParticipant) {}

CombatEffectParticipant::CombatEffectParticipant(int32_t a_effectID, GameInstance* a_game) : m_effectID(a_effectID) {
  constexpr size_t c_usualRecords = 12;
  m_eventData.reserve(c_usualRecords);
  Game = a_game;
}

void CombatEffectParticipant::AddCombatEffectData(Ref<CombatEffectData> a_data) {
  if (a_data->ShouldBeForwarded()) m_combatDataToForward.push_back(a_data);
  AddData(std::move(a_data));
}

Ref<ServerShared::EventParticipant> CombatEffectParticipant::Clone() const {
  Ref<CombatEffectParticipant> clone = New<CombatEffectParticipant>(m_effectID, Game);
  CloneData(*clone);
  return clone;
}

Ref<CombatEffectParticipant> CombatEffectParticipant::CreateBranchParticipant() const {
  Ref<CombatEffectParticipant> branch = New<CombatEffectParticipant>(m_effectID, Game);
  for (const Ref<CombatEffectData>& data : m_combatDataToForward) {
    branch->m_combatDataToForward.push_back(data);
    branch->AddData(data);
  }
  return branch;
}

}  // namespace qorv
