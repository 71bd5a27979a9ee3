// Effects that run one after the other, each if its own conditions are met. All see the same event, with the records
// that the ones before them added.
#pragma once

#include "serialization/formats/SerializedListBridge.h"
#include "simulation/economy/rules/Result.h"

namespace qorv::ServerShared {

class ResultList : public Object {
  QORV_TYPE(ResultList, Object)
 public:
  ResultList();

  virtual void Initialize();
  virtual void OnPostLoad();
  virtual void RunResults(EventParticipant& a_participant);
  virtual void AddResult(Ref<Result> a_result) { m_results->Add(Value(a_result)); }
  virtual void RemoveResultAt(int32_t a_index);

  int32_t GetResultCount() const { return m_results ? static_cast<int32_t>(m_results->Count()) : 0; }
  Result* GetResult(int32_t a_resultIndex) const;  // none outside of the list
  SerializedListBridge* GetResults() const { return m_results.Get(); }
  void SetList(Ref<SerializedListBridge> a_resultList) { m_results = std::move(a_resultList); }
  bool IsBlocking() const;
  void CacheGameObjects();
  bool AuditResults();  // removes missing ones; true when there was none

 private:
  Ref<SerializedListBridge> m_results;
};

}  // namespace qorv::ServerShared
