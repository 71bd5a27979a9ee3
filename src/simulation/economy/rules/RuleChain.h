// The common code of the lists in the rule engine. The rules of the game (RequirementList, ResultList) and those of the
// client's screens (ClientRules.h) are separate classes with different storage formats.
#pragma once

#include "engine/content/SerializedItems.h"

namespace qorv::RuleChain {

// Removes missing items. Returns true if no item was missing.
template <class Item>
bool Audit(SerializedItems& a_list) {
  bool isWhole = true;
  for (size_t i = a_list.Count(); i-- > 0;) {
    if (a_list.At(i).GetObject<Item>()) continue;
    a_list.RemoveAt(i);
    isWhole = false;
  }
  return isWhole;
}

template <class Requirement, class Participant, class List>
class Requirements : public Requirement {
 public:
  Requirements() : m_requirements(Requirement::StaticType()) {}
  // Clones the requirements, but does not copy the NOT and the operator of the list itself.
  Requirements(const Requirements& a_copy) : Requirements() {
    for (const Value& item : const_cast<Requirements&>(a_copy).m_requirements) {
      const Requirement* requirement = item.GetObject<Requirement>();
      AddRequirement(requirement ? requirement->Clone() : nullptr);
    }
  }

  // True if the event has the data for all requirements.
  bool ValidateRequirement(Participant& a_participant) override {
    for (const Value& item : m_requirements) {
      const auto requirement = item.GetObject<Requirement>();
      if (!requirement || !requirement->ValidateRequirement(a_participant)) return false;
    }
    return true;
  }
  // Evaluates from the first to the last requirement. Skips those that cannot change the result.
  bool TestRequirement(Participant& a_participant) override {
    using Operator = typename Requirement::Operator;
    bool result = true;
    Operator joining = Operator::ROP_AND;
    for (const Value& item : m_requirements) {
      const auto requirement = item.GetObject<Requirement>();
      if (joining == (result ? Operator::ROP_AND : Operator::ROP_OR)) {
        result = requirement && requirement->ValidateRequirement(a_participant) &&
                 requirement->TestRequirement(a_participant) != requirement->m_applyNOT;
      }
      if (requirement) joining = requirement->m_operator;
    }
    return result;
  }
  virtual void Initialize() {
    m_requirements.SetListType(&Requirement::StaticType());
    m_requirements.LoadList();
  }
  virtual void OnPostLoad() {
    if (m_requirements.GetListType() == &TypeOf<Value>()) m_requirements.SetListType(&Requirement::StaticType());
  }

  void AddRequirement(Ref<Requirement> a_newReq) { m_requirements.Add(Value(a_newReq)); }
  List& GetRequirements() { return m_requirements; }
  bool AuditRequirements() { return Audit<Requirement>(m_requirements); }

 protected:
  List m_requirements;
};

template <class Result, class Participant, class List>
class Results : public Object {
 public:
  Results() : m_results(New<List>(Result::StaticType())) {}

  virtual void Initialize() {
    m_results->SetListType(&Result::StaticType());
    m_results->LoadList();
  }
  virtual void OnPostLoad() {
    if (!m_results) return;
    if (m_results->GetListType() == &TypeOf<Value>()) m_results->SetListType(&Result::StaticType());
    AuditResults();
  }
  virtual void RunResults(Participant& a_participant) {
    for (int32_t i = 0; i < GetResultCount(); ++i) {
      const Ref<Result> result = GetResult(i);
      if (result && result->TestConditions(a_participant)) result->RunResult(a_participant);
    }
  }
  virtual void AddResult(Ref<Result> a_result) { m_results->Add(Value(a_result)); }
  virtual void RemoveResultAt(int32_t a_index) {
    if (a_index >= 0 && a_index < GetResultCount()) m_results->RemoveAt(static_cast<size_t>(a_index));
  }

  int32_t GetResultCount() const { return m_results ? static_cast<int32_t>(m_results->Count()) : 0; }
  // Returns null if there is none.
  Result* GetResult(int32_t a_resultIndex) const {
    if (a_resultIndex < 0 || a_resultIndex >= GetResultCount()) return nullptr;
    // The list keeps a reference.
    return m_results->At(static_cast<size_t>(a_resultIndex)).template GetObject<Result>().Get();
  }
  List* GetResults() const { return m_results.Get(); }
  void SetList(Ref<List> a_resultList) { m_results = std::move(a_resultList); }
  bool IsBlocking() const {
    for (int32_t i = 0; i < GetResultCount(); ++i) {
      const Result* result = GetResult(i);
      if (result && result->IsBlocking()) return true;
    }
    return false;
  }
  void CacheGameObjects() {
    for (int32_t i = 0; i < GetResultCount(); ++i) {
      if (Result* result = GetResult(i)) result->CacheGameObjects();
    }
  }
  bool AuditResults() { return !m_results || Audit<Result>(*m_results); }

 protected:
  Ref<List> m_results;
};

// Returns false if the operator is unknown. NaN is equal to itself and less than any number.
template <class Operator, class T>
bool Compare(Operator a_operator, T a_left, T a_right) {
  const bool isNumber = a_left == a_left && a_right == a_right;
  const int order = isNumber ? (a_left > a_right) - (a_left < a_right) : (a_left == a_left) - (a_right == a_right);
  switch (a_operator) {
    case Operator::OPERATOR_EQUALS:
      return order == 0;
    case Operator::OPERATOR_GREATER_THAN:
      return order > 0;
    case Operator::OPERATOR_LESS_THAN:
      return order < 0;
    case Operator::OPERATOR_GREATER_THAN_EQ:
      return order >= 0;
    case Operator::OPERATOR_LESS_THAN_EQ:
      return order <= 0;
    default:
      return false;
  }
}

}  // namespace qorv::RuleChain
