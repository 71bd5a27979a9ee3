#include "simulation/economy/rules/ClientRules.h"

#include <algorithm>

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Platform::DisplayInfo) {
  type.Name("DisplayInfo");
  type.Namespace("Platform");
}
QORV_DESCRIBE(EventData) {}
QORV_DESCRIBE(EventParticipant) {}
QORV_DESCRIBE_ENUM(Requirement::Operator) {
  type.In<Requirement>();
  QORV_MEMBERS(Requirement::Operator, ROP_AND, ROP_OR);
}
QORV_DESCRIBE(Requirement) {
  QORV_FIELDS(m_applyNOT, m_operator);
}
QORV_DESCRIBE(RequirementList) {
  QORV_FIELDS(m_requirements);
  QORV_METHODS(OnPostLoad);
}
QORV_DESCRIBE(RequirementState) {}
QORV_DESCRIBE(RequirementListState) {}
QORV_DESCRIBE_ENUM(OPERATOR_TYPE) {
  QORV_MEMBERS(OPERATOR_TYPE, OPERATOR_UNKNOWN, OPERATOR_EQUALS, OPERATOR_GREATER_THAN, OPERATOR_LESS_THAN,
               OPERATOR_GREATER_THAN_EQ, OPERATOR_LESS_THAN_EQ);
}
QORV_DESCRIBE(ReqNumeric) {}
QORV_DESCRIBE(Result) {
  QORV_FIELDS(m_ResultRequirements, m_priority);
}
QORV_DESCRIBE(ResultList) {
  QORV_FIELDS(m_results);
  QORV_METHODS(OnPostLoad);
}

// --- EventParticipant ---

size_t EventParticipant::Find(const TypeInfo& a_class) const {
  const auto found = std::ranges::find_if(
      m_eventData, [&a_class](const Ref<EventData>& a_data) { return a_data && &a_data->Type() == &a_class; });
  return static_cast<size_t>(found - m_eventData.begin());
}

Ref<EventParticipant> EventParticipant::Clone() const {
  const auto copy = New<EventParticipant>();
  for (const Ref<EventData>& data : m_eventData) {
    Ref<EventData> own = data ? data->Clone() : nullptr;
    copy->AddData(own ? std::move(own) : data);
  }
  return copy;
}

// --- RequirementList ---

void RequirementList::GetDisplayInfo(EventParticipant& a_participant, DisplayInfos& a_inOutList) {
  for (const Value& item : m_requirements) {
    if (const auto requirement = item.GetObject<Requirement>()) requirement->GetDisplayInfo(a_participant, a_inOutList);
  }
}

// --- Result and ResultList ---

Result::Result(const Result& a_copy) : Object(a_copy), m_priority(a_copy.m_priority) {
  if (a_copy.m_ResultRequirements) m_ResultRequirements = New<RequirementList>(*a_copy.m_ResultRequirements);
}
void Result::AddToResultList(EventParticipant& a_participant, ResultList& a_list) {
  if (TestConditions(a_participant)) a_list.AddResult(this);
}
bool Result::TestConditions(EventParticipant& a_participant) {
  return !m_ResultRequirements || m_ResultRequirements->TestRequirement(a_participant);
}

ResultList::ResultList(const ResultList& a_copy) : ResultList() {
  for (int32_t i = 0; i < a_copy.GetResultCount(); ++i) {
    const Result* result = a_copy.GetResult(i);
    if (Ref<Result> copy = result ? result->Clone() : nullptr) AddResult(std::move(copy));
  }
}
void ResultList::GetDisplayInfo(EventParticipant& a_participant, DisplayInfos& a_inOutList) {
  for (int32_t i = 0; i < GetResultCount(); ++i) {
    if (Result* result = GetResult(i)) result->GetDisplayInfo(a_participant, a_inOutList);
  }
}

}  // namespace qorv
