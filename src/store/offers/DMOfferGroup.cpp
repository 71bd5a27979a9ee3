#include "store/offers/DMOfferGroup.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(DMOfferGroup) {}

DMOfferGroup::DMOfferGroup(std::string a_groupId) : m_groupId(std::move(a_groupId)) {}

DMOfferGroup::~DMOfferGroup() {}

const std::vector<Ref<Item>>& DMOfferGroup::DMOffers() const {
  return m_dmOffers;
}

}  // namespace qorv
