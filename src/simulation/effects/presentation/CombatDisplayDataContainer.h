// The description of an effect for the detail screens. Effects, results and status effects add small entries without
// running anything. Screens look them up by type.
#pragma once

#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class UIDisplayData : public Object {};

class CombatDisplayDataContainer : public Object {
 public:
  void AddDisplayValue(Ref<UIDisplayData> a_entry) { m_displayDataList.push_back(std::move(a_entry)); }
  template <class T, class... Arguments>
  void Add(Arguments&&... a_arguments) {
    AddDisplayValue(New<T>(std::forward<Arguments>(a_arguments)...));
  }

  // Returns the first entry that is a T or derived from T, or null. For example, AreaDisplayData also finds a cone.
  template <class T>
  T* GetDisplayDataByType() const {
    for (const Ref<UIDisplayData>& entry : m_displayDataList) {
      if (auto* found = dynamic_cast<T*>(entry.Peek())) return found;
    }
    return nullptr;
  }

  const std::vector<Ref<UIDisplayData>>& All() const { return m_displayDataList; }

 private:
  std::vector<Ref<UIDisplayData>> m_displayDataList;
};

}  // namespace qorv
