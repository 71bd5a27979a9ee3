#include "foundation/files/Xml.h"

#include <pugixml.hpp>

#include <algorithm>
#include <stdexcept>
#include <string>

namespace qorv {
namespace {

struct TextCollector : pugi::xml_tree_walker {
  std::string text;
  bool for_each(pugi::xml_node& a_node) override {
    if (a_node.type() == pugi::node_pcdata || a_node.type() == pugi::node_cdata) text += a_node.value();
    return true;
  }
};

// XML readers would change line breaks and tabs in attributes, carriage returns, and texts of white space only: they
// are written as character references.
std::string Escaped(std::string_view a_text, bool a_isAttribute) {
  const bool isBlank = a_text.find_first_not_of(" \t\n\r") == std::string_view::npos;
  std::string text;
  text.reserve(a_text.size());
  for (const char c : a_text) {
    if (c == '&') {
      text += "&amp;";
    } else if (c == '<') {
      text += "&lt;";
    } else if (c == '>' && !a_isAttribute) {
      text += "&gt;";
    } else if (c == '"' && a_isAttribute) {
      text += "&quot;";
    } else if (c == '\r' || (a_isAttribute ? c == '\n' || c == '\t' : isBlank)) {
      text += "&#" + std::to_string(c) + ";";
    } else {
      text += c;
    }
  }
  return text;
}

void Write(std::string& a_text, const pugi::xml_node& a_node, size_t a_indent, bool a_isInText) {
  if (a_node.type() == pugi::node_pcdata || a_node.type() == pugi::node_cdata) {
    a_text += Escaped(a_node.value(), false);
    return;
  }
  const auto startLine = [&] { a_text.append(a_isInText ? 0 : a_indent, ' '); };
  const char* const lineEnd = a_isInText ? "" : "\n";
  startLine();
  if (a_node.type() != pugi::node_element) {
    if (a_node.type() == pugi::node_comment) a_text.append("<!--").append(a_node.value()).append("-->");
    a_text += lineEnd;
    return;
  }
  a_text.append("<").append(a_node.name());
  for (const pugi::xml_attribute attribute : a_node.attributes()) {
    a_text.append(" ").append(attribute.name()).append("=\"").append(Escaped(attribute.value(), true)).append("\"");
  }
  if (!a_node.first_child()) {
    a_text.append(" />").append(lineEnd);
    return;
  }
  const bool hasText = a_isInText || std::ranges::any_of(a_node.children(), [](const pugi::xml_node& a_child) {
                         return a_child.type() == pugi::node_pcdata || a_child.type() == pugi::node_cdata;
                       });
  a_text.append(hasText ? ">" : ">\n");
  for (const pugi::xml_node child : a_node.children()) Write(a_text, child, a_indent + 2, hasText);
  if (!hasText) startLine();
  a_text.append("</").append(a_node.name()).append(">").append(lineEnd);
}

std::string Checked(std::string_view a_text) {
  for (const char c : a_text) {
    if (static_cast<unsigned char>(c) < ' ' && c != '\t' && c != '\n' && c != '\r') {
      throw std::invalid_argument("XML does not allow the character " + std::to_string(c) + ".");
    }
  }
  return std::string(a_text);
}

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
  attribute.set_value(Checked(a_value).c_str());
}

void XmlNode::AddText(std::string_view a_text) {
  pugi::xml_node(m_node).append_child(pugi::node_pcdata).set_value(Checked(a_text).c_str());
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
  std::string text;
  for (const pugi::xml_node child : m_document->children()) Write(text, child, 0, false);
  return text;
}

void XmlDocument::Clear() {
  m_document->reset();
}

XmlNode XmlDocument::Root() const {
  return XmlNode(m_document->internal_object());
}

}  // namespace qorv
