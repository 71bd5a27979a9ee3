#include "store/offers/News.h"

namespace qorv {

void News::SaveViewed(const std::string&) {}

}  // namespace qorv
