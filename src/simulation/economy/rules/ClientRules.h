// The rules of the client's own screens: hints after a defeat, tutorials, requests for a rating. They work like the
// rules of the game (namespace ServerShared), but are separate classes with an older storage format, so the two cannot
// be mixed in one list. They can provide information for display, and their results can be cloned.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/types/Describe.h"
#include "serialization/formats/SerializedList.h"
#include "simulation/economy/rules/RuleChain.h"

namespace qorv {

namespace Platform {
class DisplayInfo : public Object {
  QORV_TYPE(DisplayInfo, Object)
};
}  // namespace Platform
using DisplayInfos = std::vector<Ref<Platform::DisplayInfo>>;

class EventData : public Object {
  QORV_TYPE(EventData, Object)
 public:
  virtual Ref<EventData> Clone() const { return nullptr; }  // null if participants can share the data
};

class EventParticipant : public Object {
  QORV_TYPE(EventParticipant, Object)
 public:
  virtual Ref<EventParticipant> Clone() const;

  void AddData(Ref<EventData> a_pData) { m_eventData.push_back(std::move(a_pData)); }
  void ClearAllData() { m_eventData.clear(); }
  // Returns the first data of exactly this class, or null.
  template <class T>
  T* GetDataByType() const {
    const size_t index = Find(T::StaticType());
    return index < m_eventData.size() ? static_cast<T*>(m_eventData[index].Get()) : nullptr;
  }
  template <class T>
  bool RemoveDataByType() {
    const size_t index = Find(T::StaticType());
    if (index >= m_eventData.size()) return false;
    m_eventData.erase(m_eventData.begin() + static_cast<std::ptrdiff_t>(index));
    return true;
  }
  // Returns a clone of the data without adding it, or null if their Clone returns null. If there are none and a_bCreate
  // is true, adds and returns new data.
  template <class T>
  Ref<T> CloneDataByType(bool a_bCreate) {
    if (const EventData* data = GetDataByType<T>()) return Ref<T>(static_cast<T*>(data->Clone().Get()));
    if (!a_bCreate) return nullptr;
    const auto data = New<T>();
    AddData(data);
    return data;
  }

 protected:
  std::vector<Ref<EventData>> m_eventData;

 private:
  size_t Find(const TypeInfo& a_class) const;  // the size of m_eventData if there is none
};

class Requirement : public Object {
  QORV_TYPE(Requirement, Object)
 public:
  enum class Operator : int32_t { ROP_AND, ROP_OR };

  virtual Ref<Requirement> Clone() const { return New<Requirement>(*this); }
  virtual bool ValidateRequirement(EventParticipant& /*a_participant*/) { return true; }
  virtual bool TestRequirement(EventParticipant& /*a_participant*/) { return true; }
  virtual void GetDisplayInfo(EventParticipant& /*a_participant*/, DisplayInfos& /*a_inOutList*/) {}

  void SetApplyNOT(bool a_val) { m_applyNOT = a_val; }
  bool GetApplyNOT() const { return m_applyNOT; }
  void SetOperator(Operator a_op) { m_operator = a_op; }
  Operator GetOperator() const { return m_operator; }

  bool m_applyNOT = false;
  Operator m_operator = Operator::ROP_AND;  // combines this requirement with the next one in the list
};
QORV_ENUM(Requirement::Operator)

class RequirementList : public RuleChain::Requirements<Requirement, EventParticipant, SerializedList> {
  QORV_TYPE(RequirementList, Requirement)
 public:
  Ref<Requirement> Clone() const override { return New<RequirementList>(*this); }
  void GetDisplayInfo(EventParticipant& a_participant, DisplayInfos& a_inOutList) override;
};

// The state of an evaluation. The client does not use it.
class RequirementState : public Object {
  QORV_TYPE(RequirementState, Object)
 public:
  Ref<Requirement> m_requirement;
  int32_t m_result = 0;
};
class RequirementListState : public RequirementState {
  QORV_TYPE(RequirementListState, RequirementState)
 public:
  bool m_finished = false;
};

enum class OPERATOR_TYPE : int32_t {
  OPERATOR_UNKNOWN = -1,
  OPERATOR_EQUALS,
  OPERATOR_GREATER_THAN,
  OPERATOR_LESS_THAN,
  OPERATOR_GREATER_THAN_EQ,
  OPERATOR_LESS_THAN_EQ,
};
QORV_ENUM(OPERATOR_TYPE)

template <class T>
class ReqNumericT : public Requirement {
  QORV_GENERIC(ReqNumericT, Requirement, T)
  static void DescribeType(TypeBuilder<Self>& type) { QORV_FIELDS(m_numericValue, m_operatorType); }

 public:
  ReqNumericT() = default;
  ReqNumericT(OPERATOR_TYPE a_eOperator, T a_Value) : m_numericValue(a_Value), m_operatorType(a_eOperator) {}
  Ref<Requirement> Clone() const override { return New<ReqNumericT>(*this); }
  bool TestRequirement(EventParticipant& a_participant) override { return TestNumeric(a_participant); }

  virtual bool TestNumeric(EventParticipant& a_participant) {
    if (m_operatorType == OPERATOR_TYPE::OPERATOR_UNKNOWN) return false;
    bool valid = true;
    const T left = GetNumericArgument(a_participant, valid);
    return valid && RuleChain::Compare(m_operatorType, left, m_numericValue);
  }
  // Sets a_valid to false if the event does not contain the number.
  virtual T GetNumericArgument(EventParticipant& /*a_participant*/, bool& /*a_valid*/) { return T(); }

  T m_numericValue = T();
  OPERATOR_TYPE m_operatorType = OPERATOR_TYPE::OPERATOR_UNKNOWN;
};
class ReqNumeric : public ReqNumericT<float> {
  QORV_TYPE(ReqNumeric, ReqNumericT<float>)
 public:
  using ReqNumericT<float>::ReqNumericT;
  Ref<Requirement> Clone() const override { return New<ReqNumeric>(*this); }
};

class ResultList;

class Result : public Object {
  QORV_TYPE(Result, Object)
 public:
  Result() : m_ResultRequirements(New<RequirementList>()) {}
  Result(const Result& a_copy);

  virtual Ref<Result> Clone() const { return New<Result>(*this); }
  // Adds itself to the list if its requirements are met.
  virtual void AddToResultList(EventParticipant& a_participant, ResultList& a_list);
  virtual bool IsBlocking() const { return false; }
  virtual bool RunResult(EventParticipant& /*a_participant*/) { return true; }
  virtual bool TestConditions(EventParticipant& a_participant);
  virtual int32_t GetPriority() const { return m_priority; }
  virtual void CacheGameObjects() {}
  virtual void GetDisplayInfo(EventParticipant& /*a_participant*/, DisplayInfos& /*a_inOutList*/) {}

  Ref<RequirementList> m_ResultRequirements;
  int32_t m_priority = 0;  // lists are not sorted by it
};

class ResultList : public RuleChain::Results<Result, EventParticipant, SerializedList> {
  QORV_TYPE(ResultList, Object)
 public:
  ResultList() = default;
  ResultList(const ResultList& a_copy);  // clones the results

  virtual Ref<ResultList> Clone() const { return New<ResultList>(*this); }
  void GetDisplayInfo(EventParticipant& a_participant, DisplayInfos& a_inOutList);
};

}  // namespace qorv
