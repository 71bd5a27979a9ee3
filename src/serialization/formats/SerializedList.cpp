/*
 * Rebuilds an authored list from its stored text at the first load, and writes it back as lines
 * only, so a list that was read from XML changes to lines at its next save.
 */
#include "serialization/formats/SerializedList.h"

#include "engine/device/Device.h"
#include "foundation/types/Describe.h"
#include "foundation/types/FieldAttributes.h"
#include "serialization/formats/SerializerArray.h"
#include "serialization/formats/SerializerXML.h"

namespace qorv {

QORV_DESCRIBE(SerializedList) {
  QORV_FIELDS(m_sListData, m_sListType, m_pListCache);
  type.Add("m_objects", &Self::m_objects).With(New<PropertyFlagsAttribute>());
}

void SerializedList::LoadList() {
  if (m_objects) return;
  ResolveListType();
  if (!m_pListCache.empty()) {
    const Value list =
        SerializerArray::Instantiate(GetListOwner(), TypeOf<std::vector<Value>>(), nullptr, m_pListCache);
    if (const auto* items = list.Get<std::vector<Value>>()) m_objects = *items;
  } else if (!m_sListData.empty()) {
    SerializerXML xml;
    xml.ParseXML(m_sListData);
    xml.SetGameObject(GetListOwner());
    const Value list = xml.Load();
    // The XML holds a whole SerializedList, not a bare vector, so the items are taken out of it.
    if (auto* stored = list.GetObject<SerializedList>()) m_objects = stored->m_objects;
  }
  if (!m_objects) m_objects.emplace();
}

void SerializedList::SaveList() {
  if (Device::Facts().playing) return;
  // The items must be in memory before the stored text is cleared, or an unread list would be
  // lost.
  LoadList();
  m_sListData.clear();
  m_pListCache = SerializerArray::EMPTY_CACHE_LIST;
  if (!m_objects->empty()) SerializerArray::Save(Value(*m_objects), m_pListCache);
  m_sListType = m_listType ? m_listType->FullName() : "";
}

}  // namespace qorv
