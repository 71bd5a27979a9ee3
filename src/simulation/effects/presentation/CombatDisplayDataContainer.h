// The answer of an effect to the question of a detail screen: what do you do? Effects, results and status effects
// append small entries without running anything; screens look them up by type.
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

  // The first that is a T or derived from it: asking for an area also finds a cone. None when there is none.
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
