// Tells the server of an attack before it starts, and its answer.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class DailyMissionGroupSyncResponse;

class AttackDeclarationMessage : public Object {
  QORV_TYPE(AttackDeclarationMessage, Object)
 public:
  std::vector<int32_t> ArmyTemplateList;  // without empty seats
  std::string LocationName;
  std::optional<std::string> m_initialTownStateJSON;  // only the server fills it
  std::string m_guid;                                 // of the battle
};

class AttackDeclarationResponse : public Object {
  QORV_TYPE(AttackDeclarationResponse, Object)
 public:
  AttackDeclarationResponse();
  ~AttackDeclarationResponse() override;

  bool IsValid = false;
  Ref<DailyMissionGroupSyncResponse> MissionSyncData;
};

}  // namespace qorv
