// The newer of the two authored lists, for the requirements and results of the rule engine and for loot. Its text is
// XML, an array of lines, or JSON; the first that is there counts, in this order.
#pragma once

#include "engine/content/SerializedItems.h"
#include "serialization/json/SerializerBridge.h"

namespace qorv {

class SerializedListBridge : public SerializedItems {
  QORV_TYPE(SerializedListBridge, SerializedItems)
 public:
  SerializedListBridge() = default;
  explicit SerializedListBridge(const TypeInfo& a_pType, SerializerBridgeFormat a_format = SerializerBridgeFormat::JSON)
      : SerializedItems(a_pType), m_format(a_format) {}

  // The form into which a content editor writes the list.
  SerializerBridgeFormat GetEmbeddedFormat() const { return m_format; }
  void SetEmbeddedFormat(SerializerBridgeFormat a_format);

  void LoadList() override;
  void SaveList() override;

 private:
  void OnPreSave() { LoadList(); }

  SerializerBridgeFormat m_format = SerializerBridgeFormat::JSON;
  std::string m_sListData;
  std::vector<std::string> m_pListCache;
  std::string m_sJson;
};

}  // namespace qorv
