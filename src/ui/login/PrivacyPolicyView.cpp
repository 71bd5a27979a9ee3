#include "ui/login/PrivacyPolicyView.h"

namespace qorv {

void PrivacyPolicyView::OpenOptOut() {}

}  // namespace qorv
