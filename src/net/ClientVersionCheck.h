// Asks the list of versions whether this client, or its data, is out of date.
#pragma once

#include <string>

#include "engine/routines/Routine.h"

namespace qorv {

class ClientVersionCheck : public Object {
  QORV_TYPE(ClientVersionCheck, Object)
 public:
  static bool CheckForDataOutOfDate;  // whether another release of the data counts; said at start-up

  void Run();  // nothing while it runs already
  bool IsDone() const { return m_isDone; }
  bool IsSuccessful() const { return m_isSuccessful; }
  bool ClientOutOfDate() const { return m_clientOutOfDate; }
  bool DataOutOfDate() const { return m_dataOutOfDate; }
  std::string ToString() const override;

 private:
  static Routine RunCR(Ref<ClientVersionCheck> a_self);

  bool m_isDone = true;
  bool m_isSuccessful = false;
  bool m_clientOutOfDate = false;
  bool m_dataOutOfDate = false;
};

}  // namespace qorv
