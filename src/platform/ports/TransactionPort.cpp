#include "platform/ports/TransactionPort.h"

namespace qorv {

namespace {

class Absent final : public TransactionPort {
  std::string ContactID() override { return ""; }
  Ref<Request> RequestContentsWithTransaction(const std::string&, const std::string&, const WebForm&) override {
    return nullptr;
  }
};

TransactionPort* s_installed = nullptr;

}  // namespace

TransactionPort& TransactionPort::Get() {
  static Absent absent;
  return s_installed ? *s_installed : absent;
}

void TransactionPort::Install(TransactionPort* a_port) {
  s_installed = a_port;
}

}  // namespace qorv
