// Stores objects as an XML document. This is the older format of authored lists, and the format of the locale
// manifests.
//
//   <Objects><Class Name="class LMList">
//     <items><Class Name="class LMEntry"><ap>...</ap><nm>...</nm></Class></items>
//     <items>...</items>
//   </Class></Objects>
//
// Each item of a list is an element with the name of the field.
#pragma once

#include "foundation/files/Xml.h"
#include "serialization/formats/Serializer.h"

namespace qorv {

class SerializerXML : public Serializer {
 public:
  std::string GetData() const override { return GetXML(); }
  void SetData(std::string a_data) override;
  void Save(const Value& a_object) override;
  Value Load() override;

  std::string GetXML() const { return m_XML.ToText(); }
  void ParseXML(std::string_view a_text);  // throws SerializerError for invalid XML
  // Read and write the document in a file.
  void LoadXML(const std::string& a_fileName);
  void SaveXML(const std::string& a_fileName) const;

 private:
  void SaveObject(XmlNode a_parent, const Value& a_object);
  void SaveProperty(XmlNode a_parent, const std::string& a_name, const PropertyType& a_declared, const Value& a_value);
  // Reads the object from the "Class" element below a_element. Fills a_place if it is of the same class, else creates a
  // new object.
  Value LoadObject(XmlNode a_element, Object* a_place);
  // Moves a_node to the first element after the property.
  Value LoadProperty(XmlNode& a_node, const PropertyType& a_declared, Object* a_place);
  Value LoadValue(XmlNode a_node, const PropertyType& a_declared, Object* a_place);

  XmlDocument m_XML;
  int m_depth = 0;
};

}  // namespace qorv
