// Checks whether the client or its data is out of date, using the version list of the content patcher.
#pragma once

#include <string>

#include "engine/routines/Routine.h"

namespace qorv {

class ClientVersionCheck : public Object {
  QORV_TYPE(ClientVersionCheck, Object)
 public:
  static bool CheckForDataOutOfDate;  // whether QVWWW reports outdated data; set at start-up

  void Run();  // does nothing while a check is running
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
