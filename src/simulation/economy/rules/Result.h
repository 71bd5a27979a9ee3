// One effect of the rule engine: it adds a reward, advances a mission, applies a combat effect. It runs when its own
// conditions are met. Each kind of effect is a class of its own; content puts them in lists (ResultList).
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

  // Appends itself to the list when its conditions are met.
  virtual void AddToResultList(EventParticipant& a_participant, ResultList& a_list);
  virtual bool IsBlocking() const { return false; }
  // Tells whether the effect was carried out; nobody stops for that.
  virtual bool RunResult(EventParticipant& /*a_participant*/) { return true; }
  virtual bool TestConditions(EventParticipant& a_participant);
  virtual int32_t GetPriority() const { return m_priority; }
  virtual void CacheGameObjects() {}

  Ref<RequirementList> m_ResultRequirements;
  int32_t m_priority = 0;  // lists do not order by it
};

}  // namespace qorv::ServerShared
