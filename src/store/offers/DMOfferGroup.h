// Offers that are shown and bought together.
#pragma once

#include <string>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class Item;

class DMOfferGroup final : public Object {
  QORV_TYPE(DMOfferGroup, Object)
 public:
  explicit DMOfferGroup(std::string a_groupId);
  ~DMOfferGroup() override;

  const std::string& GroupId() const { return m_groupId; }
  const std::vector<Ref<Item>>& DMOffers() const;
  bool ContainsPurchasedOffer() const { return false; }
  float GetLowestTimeRemaining() const { return 0; }

 private:
  std::string m_groupId;
  std::vector<Ref<Item>> m_dmOffers;
};

}  // namespace qorv
