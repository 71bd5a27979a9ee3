#include "services/login/AuthenProviderFactory.h"

namespace qorv {

bool AuthenProviderFactory::IsValid(AuthenProvider /*a_provider*/) {
  return false;
}

}  // namespace qorv
