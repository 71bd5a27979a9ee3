// The sections of a text document as a list to choose from, led by an entry for all of them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "texts/LocDoc.h"

namespace qorv {

struct SectionListItem {
  static constexpr const char* ALL_SECTIONS = "<All>";

  int32_t Index = 0;
  Ref<LocDocSection> Section;  // none: all

  bool IsAllSelection() const { return !Section; }
  std::string Name() const { return Section ? Section->Name() : ALL_SECTIONS; }
};

class SectionList {
 public:
  SectionList() : Items(1) {}
  explicit SectionList(const LocDocSectionCollection& a_sections);

  // In any letter case; may be none.
  const SectionListItem* operator[](std::string_view a_name) const;
  // An index outside the list selects nothing.
  void SetSelection(int32_t a_index);
  const SectionListItem* SelectedItem() const {
    return m_hasSelection ? &Items[static_cast<size_t>(SelectedIndex)] : nullptr;
  }

  std::vector<SectionListItem> Items;
  std::vector<std::string> DisplayedOptions;
  std::vector<Ref<LocDocField>> Fields;  // that a key may have a value of
  int32_t SelectedIndex = 0;

 private:
  bool m_hasSelection = false;
};

}  // namespace qorv
