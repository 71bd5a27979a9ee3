// A step that runs results. Those that the server must run as well are reported to it first.
#pragma once

#include "tutorial/StatefulAction.h"

namespace qorv {

namespace ServerShared {
class ResultList;
}

class ResultsAction : public StatefulAction {
  QORV_TYPE(ResultsAction, StatefulAction)
 public:
  ResultsAction();
  ~ResultsAction() override;

  void Start() override;

  // Sends the results that the server must run as well, as part of the running tutorial. Returns false and sends
  // nothing if no tutorial is running.
  static bool ReportToServer(const ServerShared::ResultList& a_results);

 private:
  Ref<ServerShared::ResultList> m_results;
};

}  // namespace qorv
