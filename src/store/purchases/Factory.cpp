#include "store/purchases/Factory.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(Factory) {}
QORV_DESCRIBE(Factory::ICreator) {
  type.In<Factory>();
}

Factory& Factory::ItemFactory() {
  static const Ref<Factory> s_factory = New<Factory>();
  return *s_factory;
}

}  // namespace qorv
