// Plain records of the creators, which are exported for the service that sells the goods.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

struct SVCCreator : Object {
  std::string m_name;
};
struct SVCCrateCreator final : SVCCreator {
  int32_t m_crateID = 0;
  int32_t m_pvpBandID = 0;
};
struct SVCCrystalCreator final : SVCCreator {
  std::vector<int32_t> m_generatorIDs;
};
struct SVCEventBoosterCreator final : SVCCreator {
  int32_t m_boosterID = 0;
};
struct SVCCurrencyCreator final : SVCCreator {};
struct SVCTokenCreator final : SVCCreator {};

class ISVCCreator {
 public:
  virtual ~ISVCCreator() = default;
  virtual Ref<SVCCreator> CreateSVCCreator() const = 0;

 protected:
  template <class T>
  static Ref<T> Named(const std::string& a_name) {
    const auto record = New<T>();
    record->m_name = a_name;
    return record;
  }
};

}  // namespace qorv
