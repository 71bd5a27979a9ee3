#include "simulation/economy/rules/ResultList.h"

#include "foundation/types/Describe.h"
#include "simulation/economy/rules/RequirementList.h"
#include "simulation/economy/rules/RuleChain.h"

namespace qorv {

QORV_DESCRIBE(ServerShared::Result) {
  type.Name("Result");
  type.Namespace("ServerShared");
  type.Add("m_ResultRequirements", &Self::m_ResultRequirements);
  type.Add("m_priority", &Self::m_priority);
}
QORV_DESCRIBE(ServerShared::ResultList) {
  type.Name("ResultList");
  type.Namespace("ServerShared");
  type.Add("m_results", &Self::m_results);
  type.Method("OnPostLoad", &Self::OnPostLoad);
}

namespace ServerShared {

Result::Result() : m_ResultRequirements(New<RequirementList>()) {}
Result::~Result() = default;

void Result::AddToResultList(EventParticipant& a_participant, ResultList& a_list) {
  if (TestConditions(a_participant)) a_list.AddResult(this);
}

bool Result::TestConditions(EventParticipant& a_participant) {
  return !m_ResultRequirements || m_ResultRequirements->TestRequirement(a_participant);
}

ResultList::ResultList() : m_results(New<SerializedListBridge>(Result::StaticType())) {}

void ResultList::Initialize() {
  m_results->SetListType(&Result::StaticType());
  m_results->LoadList();
}

void ResultList::OnPostLoad() {
  if (!m_results) return;
  if (m_results->GetListType() == &TypeOf<Value>()) m_results->SetListType(&Result::StaticType());
  AuditResults();
}

void ResultList::RunResults(EventParticipant& a_participant) {
  for (int32_t i = 0; i < GetResultCount(); ++i) {
    const Ref<Result> result = GetResult(i);
    if (result && result->TestConditions(a_participant)) result->RunResult(a_participant);
  }
}

void ResultList::RemoveResultAt(int32_t a_index) {
  if (a_index >= 0 && a_index < GetResultCount()) m_results->RemoveAt(static_cast<size_t>(a_index));
}

Result* ResultList::GetResult(int32_t a_resultIndex) const {
  if (a_resultIndex < 0 || a_resultIndex >= GetResultCount()) return nullptr;
  return m_results->At(static_cast<size_t>(a_resultIndex)).GetObject<Result>().Get();  // the list keeps it
}

bool ResultList::IsBlocking() const {
  for (int32_t i = 0; i < GetResultCount(); ++i) {
    const Result* result = GetResult(i);
    if (result && result->IsBlocking()) return true;
  }
  return false;
}

void ResultList::CacheGameObjects() {
  for (int32_t i = 0; i < GetResultCount(); ++i) {
    if (Result* result = GetResult(i)) result->CacheGameObjects();
  }
}

bool ResultList::AuditResults() {
  return !m_results || RuleChain::Audit<Result>(*m_results);
}

}  // namespace ServerShared
}  // namespace qorv
