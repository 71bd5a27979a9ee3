// An action of the rule engine, such as adding a reward, advancing a mission or applying a combat effect. It only runs
// if its own requirements are met. Each kind of action is a subclass. The content combines them in a ResultList.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv::ServerShared {

class EventParticipant;
class RequirementList;
class ResultList;

class Result : public Object {
  QORV_TYPE(Result, Object)
 public:
  Result();
  ~Result() override;

  // Adds itself to the list if its requirements are met.
  virtual void AddToResultList(EventParticipant& a_participant, ResultList& a_list);
  virtual bool IsBlocking() const { return false; }
  // Returns false if the action had no effect. A ResultList ignores the return value.
  virtual bool RunResult(EventParticipant& /*a_participant*/) { return true; }
  virtual bool TestConditions(EventParticipant& a_participant);
  virtual int32_t GetPriority() const { return m_priority; }
  virtual void CacheGameObjects() {}

  Ref<RequirementList> m_ResultRequirements;
  int32_t m_priority = 0;  // lists are not sorted by it
};

}  // namespace qorv::ServerShared
