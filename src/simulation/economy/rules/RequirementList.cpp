#include "simulation/economy/rules/RequirementList.h"

#include "foundation/logging/Log.h"
#include "foundation/types/Describe.h"
#include "simulation/economy/rules/ReqNumeric.h"

namespace qorv {

QORV_DESCRIBE_ENUM(ServerShared::Requirement::Operator) {
  type.Name("Operator");
  type.In<ServerShared::Requirement>();
  QORV_MEMBERS(ServerShared::Requirement::Operator, ROP_AND, ROP_OR);
}
QORV_DESCRIBE(ServerShared::Requirement) {
  type.Name("Requirement");
  type.Namespace("ServerShared");
  QORV_FIELDS(m_applyNOT, m_operator);
}
QORV_DESCRIBE(ServerShared::RequirementList) {
  type.Name("RequirementList");
  type.Namespace("ServerShared");
  QORV_FIELDS(m_requirements);
  QORV_METHODS(OnPostLoad);
}
QORV_DESCRIBE(ServerShared::RequirementState) {
  type.Name("RequirementState");
  type.Namespace("ServerShared");
}
QORV_DESCRIBE(ServerShared::RequirementListState) {
  type.Name("RequirementListState");
  type.Namespace("ServerShared");
}
QORV_DESCRIBE_ENUM(ServerShared::OPERATOR_TYPE) {
  type.Name("OPERATOR_TYPE");
  type.Namespace("ServerShared");
  QORV_MEMBERS(ServerShared::OPERATOR_TYPE, OPERATOR_UNKNOWN, OPERATOR_EQUALS, OPERATOR_GREATER_THAN,
               OPERATOR_LESS_THAN, OPERATOR_GREATER_THAN_EQ, OPERATOR_LESS_THAN_EQ);
}
QORV_DESCRIBE(ServerShared::ReqNumeric) {
  type.Name("ReqNumeric");
  type.Namespace("ServerShared");
}

namespace ServerShared {

LogSubSystem& Requirement::SubSys = LogSubSystem::Create("Requirement", LogLevel::All, LogLevel::Status);

}  // namespace ServerShared
}  // namespace qorv
