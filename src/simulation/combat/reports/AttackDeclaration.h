// The message that declares an attack to the server before it starts, and the server's response.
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
  std::optional<std::string> m_initialTownStateJSON;  // not used
  std::string m_guid;                                 // id of the battle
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
