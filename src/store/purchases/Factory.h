// Knows who makes the goods of each product that is sold. Empty while the store is closed.
#pragma once

#include <map>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class Factory final : public Object {
  QORV_TYPE(Factory, Object)
 public:
  class ICreator : public Object {
    QORV_TYPE(ICreator, Object)
   public:
    std::string Name;
  };

  static Factory& ItemFactory();  // of the store

  // None when nobody of that name is a T.
  template <class T>
  T* GetCreator(const std::string& a_creatorName) const {
    const auto found = m_creatorMap.find(a_creatorName);
    return found == m_creatorMap.end() ? nullptr : dynamic_cast<T*>(found->second.Get());
  }

  std::map<std::string, Ref<ICreator>> m_creatorMap;
};

}  // namespace qorv
