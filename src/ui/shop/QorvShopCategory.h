// A category on the shop screen, with its entries.
#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "localisation/TemplateParser.h"

namespace qorv {

class QorvShopCategory final : public Component {
  QORV_TYPE(QorvShopCategory, Component)
 public:
  enum class CategoryType : int32_t { None, Token, Safes, DustMeteor, DustCrystal, Featured, Dust, Gold, ToiletPaper };
};
QORV_ENUM(QorvShopCategory::CategoryType)

}  // namespace qorv
