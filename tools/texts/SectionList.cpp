/*
 * Builds a pickable list of a document's sections and keeps the selection valid. The delegated
 * default constructor supplies the leading entry without a section, so the loops append behind it
 * and DisplayedOptions lines up with Items.
 */
#include "tools/texts/SectionList.h"

#include "foundation/text/Letters.h"

namespace qorv {

SectionList::SectionList(const LocDocSectionCollection& a_sections) : SectionList() {
  for (const Ref<LocDocField>& field : a_sections.Doc().Fields.Items()) {
    if (field->Level & FieldLevel::Key) Fields.push_back(field);
  }
  for (const Ref<LocDocSection>& section : a_sections.SortedItems()) {
    // The size before the push is the new entry's position, so the first real section gets Index
    // 1.
    Items.push_back({static_cast<int32_t>(Items.size()), section});
  }
  for (const SectionListItem& item : Items) DisplayedOptions.push_back(item.Name());
}

const SectionListItem* SectionList::operator[](std::string_view a_name) const {
  for (const SectionListItem& item : Items) {
    if (EqualsIgnoreCase(item.Name(), a_name)) return &item;
  }
  return nullptr;
}

void SectionList::SetSelection(int32_t a_index) {
  m_hasSelection = a_index >= 0 && static_cast<size_t>(a_index) < Items.size();
  SelectedIndex = m_hasSelection ? a_index : -1;
}

}  // namespace qorv
