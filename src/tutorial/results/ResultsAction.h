// Runs effects of the rule engine when it starts. Those that the server carries out as well are reported to it first.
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

  // Tells the server what the running tutorial gives, so that it gives it, too. False without a tutorial: then it
  // hears nothing.
  static bool ReportToServer(const ServerShared::ResultList& a_results);

 private:
  Ref<ServerShared::ResultList> m_results;
};

}  // namespace qorv
