#include "foundation/files/Xml.h"

#include <pugixml.hpp>

namespace qorv {
namespace {

struct TextCollector : pugi::xml_tree_walker {
  std::string text;
  bool for_each(pugi::xml_node& a_node) override {
    if (a_node.type() == pugi::node_pcdata || a_node.type() == pugi::node_cdata) text += a_node.value();
    return true;
  }
};

struct TextWriter : pugi::xml_writer {
  std::string text;
  void write(const void* a_data, size_t a_size) override { text.append(static_cast<const char*>(a_data), a_size); }
};

}  // namespace

bool XmlNode::IsElement() const {
  return pugi::xml_node(m_node).type() == pugi::node_element;
}
bool XmlNode::IsComment() const {
  return pugi::xml_node(m_node).type() == pugi::node_comment;
}
std::string_view XmlNode::Name() const {
  return pugi::xml_node(m_node).name();
}
std::string_view XmlNode::Value() const {
  return pugi::xml_node(m_node).value();
}

std::string XmlNode::InnerText() const {
  TextCollector collector;
  pugi::xml_node(m_node).traverse(collector);
  return std::move(collector.text);
}

std::optional<std::string_view> XmlNode::Attribute(std::string_view a_name) const {
  for (pugi::xml_attribute attribute : pugi::xml_node(m_node).attributes())
    if (a_name == attribute.name()) return attribute.value();
  return std::nullopt;
}

XmlNode XmlNode::FirstChild() const {
  return XmlNode(pugi::xml_node(m_node).first_child().internal_object());
}
XmlNode XmlNode::Next() const {
  return XmlNode(pugi::xml_node(m_node).next_sibling().internal_object());
}

XmlNode XmlNode::Child(std::string_view a_name) const {
  for (XmlNode child : *this)
    if (child.IsElement() && child.Name() == a_name) return child;
  return {};
}

XmlNode XmlNode::AddElement(std::string_view a_name) {
  return XmlNode(pugi::xml_node(m_node).append_child(std::string(a_name).c_str()).internal_object());
}

void XmlNode::SetAttribute(std::string_view a_name, std::string_view a_value) {
  std::string name(a_name);
  pugi::xml_node node(m_node);
  pugi::xml_attribute attribute = node.attribute(name.c_str());
  if (!attribute) attribute = node.append_attribute(name.c_str());
  attribute.set_value(std::string(a_value).c_str());
}

void XmlNode::AddText(std::string_view a_text) {
  pugi::xml_node(m_node).append_child(pugi::node_pcdata).set_value(std::string(a_text).c_str());
}

XmlDocument::XmlDocument() : m_document(std::make_unique<pugi::xml_document>()) {}
XmlDocument::~XmlDocument() = default;
XmlDocument::XmlDocument(XmlDocument&&) noexcept = default;
XmlDocument& XmlDocument::operator=(XmlDocument&&) noexcept = default;

std::string XmlDocument::Read(std::string_view a_bytes) {
  pugi::xml_parse_result result =
      m_document->load_buffer(a_bytes.data(), a_bytes.size(), pugi::parse_default | pugi::parse_comments);
  if (result) return "";
  return std::string(result.description()) + " at byte " + std::to_string(result.offset);
}

std::string XmlDocument::ToText() const {
  TextWriter writer;
  m_document->save(writer, "  ", pugi::format_indent | pugi::format_no_declaration, pugi::encoding_utf8);
  return std::move(writer.text);
}

void XmlDocument::Clear() {
  m_document->reset();
}

XmlNode XmlDocument::Root() const {
  return XmlNode(m_document->internal_object());
}

}  // namespace qorv
