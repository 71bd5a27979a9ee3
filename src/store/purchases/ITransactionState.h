// One step of a purchase. It is begun and then asked once a frame whether it is complete; an error inside it is its
// failure.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/routines/Routine.h"

namespace qorv {

class ITransactionState : public Object {
  QORV_TYPE(ITransactionState, Object)
 public:
  bool IsComplete() const { return m_isComplete; }
  virtual bool IsSuccessful() const { return m_result == 0; }
  virtual bool MayTimeout() const { return false; }
  int32_t ResponseCode() const { return m_result; }
  void SetResponseCode(int32_t a_code) { m_result = a_code; }
  const std::string& ResponseMessage() const { return m_resultMsg; }
  virtual void Execute() = 0;

  void Fail(const std::string& a_error);

 protected:
  void Begin() {
    m_isComplete = false;
    m_result = -1;
  }
  // Its work over several frames, under a name of its own.
  RoutineHandle Run(Routine a_work, const char* a_name);
  void Guard(const std::function<void()>& a_work);

  bool m_isComplete = false;
  int32_t m_result = -1;  // until there is an answer
  std::string m_resultMsg;

 private:
  static Routine GuardCR(Ref<ITransactionState> a_self, Routine a_work);
};

}  // namespace qorv
