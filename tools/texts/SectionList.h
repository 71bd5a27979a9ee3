// A list to select a section of a text document. The first entry selects all sections.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "tools/texts/LocDoc.h"

namespace qorv {

struct SectionListItem {
  static constexpr const char* ALL_SECTIONS = "<All>";

  int32_t Index = 0;
  Ref<LocDocSection> Section;  // null: all sections

  bool IsAllSelection() const { return !Section; }
  std::string Name() const { return Section ? Section->Name() : ALL_SECTIONS; }
};

class SectionList {
 public:
  SectionList() : Items(1) {}
  explicit SectionList(const LocDocSectionCollection& a_sections);

  // Ignores case; may return null.
  const SectionListItem* operator[](std::string_view a_name) const;
  // An invalid index clears the selection.
  void SetSelection(int32_t a_index);
  const SectionListItem* SelectedItem() const {
    return m_hasSelection ? &Items[static_cast<size_t>(SelectedIndex)] : nullptr;
  }

  std::vector<SectionListItem> Items;
  std::vector<std::string> DisplayedOptions;
  std::vector<Ref<LocDocField>> Fields;  // fields that can have a value for keys
  int32_t SelectedIndex = 0;

 private:
  bool m_hasSelection = false;
};

}  // namespace qorv
