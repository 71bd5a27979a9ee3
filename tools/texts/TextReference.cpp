/*
 * Collects which files use which localized text, in one map keyed by "Section/Key". The search
 * picks a scanner for each file by its ending, and both scanners report each complete section and
 * key pair through AddReference. The XML scan walks elements and carries state from one to the
 * next, while the YAML scan relies on fixed line distances. The map is only added to, so results
 * of several searches accumulate.
 */
#include "tools/texts/TextReference.h"

#include <algorithm>

#include "foundation/files/Files.h"
#include "foundation/files/Xml.h"
#include "foundation/text/Letters.h"

namespace qorv {
namespace {

// State carried between elements in document order. A reference needs a Class element of the right
// type, then its section and key in either order, with no other element between them.
struct XmlScan {
  const std::string& assetName;
  TextReference::Map& references;
  std::string section = {};
  std::string key = {};
  bool isInText = false;

  // Returns false to stop reading the file.
  bool Read(XmlNode a_root) {
    std::vector<XmlNode> ahead{a_root.FirstChild()};  // not recursive, because files can be nested very deeply
    while (!ahead.empty()) {
      const XmlNode node = ahead.back();
      ahead.pop_back();
      if (!node) continue;
      // The sibling goes below the child pushed later, so the whole subtree is read before the
      // sibling.
      ahead.push_back(node.Next());
      if (!node.IsElement()) continue;
      if (!ReadElement(node)) return false;
      ahead.push_back(node.FirstChild());
    }
    return true;
  }

  bool ReadElement(XmlNode a_node) {
    const std::string_view name = a_node.Name();
    if (name == "Class") {
      const auto type = a_node.Attribute("Name");
      // Ends the scan of this file, but references already added stay in the map.
      if (!type) return false;
      section.clear();
      key.clear();
      isInText = *type == TextReference::CLASS_TAG;
    } else if (name == "m_localizationSection") {
      section = Trim(a_node.InnerText());
    } else if (name == "m_localizationKey") {
      key = Trim(a_node.InnerText());
    } else {
      section.clear();
      key.clear();
      isInText = false;
    }
    // Clearing the state after a hit limits each Class element to one reference.
    if (isInText && !section.empty() && !key.empty()) {
      TextReference::AddReference(section, key, assetName, references);
      section.clear();
      key.clear();
      isInText = false;
    }
    return true;
  }
};

// Returns the text after the mark, or an empty text if the line does not contain it.
std::string Behind(const std::string& a_line, std::string_view a_mark) {
  const size_t at = a_line.find(a_mark);
  return at == a_line.npos ? "" : Trim(a_line.substr(at + a_mark.size()));
}

}  // namespace

void TextReference::SearchFilesForReferences(const std::string& a_projectPath, const std::vector<std::string>& a_files,
                                             Map& a_references, const std::function<void()>& a_step,
                                             const std::function<void()>& a_complete) {
  // Asset names start with the last folder of the project path, which has six characters.
  const size_t dropped = a_projectPath.size() - std::min<size_t>(a_projectPath.size(), 6);
  for (const std::string& file : a_files) {
    if (a_step) a_step();
    // With the project path "/work/Assets", dropped is 12 - 6 = 6, so "/work/Assets/a.xml" becomes
    // "Assets/a.xml".
    const std::string assetName = file.substr(std::min(dropped, file.size()));
    (file.ends_with(".xml") ? ScanXMLFile : ScanYAMLFile)(file, assetName, a_references);
  }
  // Not reached if a scan throws.
  if (a_complete) a_complete();
}

void TextReference::AddReference(const std::string& a_section, const std::string& a_key, const std::string& a_assetName,
                                 Map& a_references) {
  // Creates the entry on first use; later uses append to its list.
  TextReference& reference = a_references[a_section + "/" + a_key];
  reference.Section = a_section;
  reference.Key = a_key;
  reference.References.push_back(a_assetName);
}

void TextReference::ScanXMLFile(const std::string& a_path, const std::string& a_assetName, Map& a_references) {
  XmlDocument document;
  try {
    document.Read(Files::Read(a_path));  // keeps what was read before an error
  } catch (const FileError&) {
    return;
  }
  XmlScan{a_assetName, a_references}.Read(document.Root());
}

void TextReference::ScanYAMLFile(const std::string& a_path, const std::string& a_assetName, Map& a_references) {
  const std::vector<std::string> lines = Files::ReadLines(a_path);
  if (lines.empty() || !lines[0].starts_with("%YAML")) return;
  for (size_t i = 1; i < lines.size(); ++i) {
    constexpr std::string_view sectionMark = "m_localizationSection: ";
    if (lines[i].find(sectionMark) != std::string::npos) {
      const std::string section = Behind(lines[i], sectionMark);
      // The key is expected on the line right after the section, so this step consumes it even if
      // the pair is incomplete.
      if (++i == lines.size()) return;
      const std::string key = Behind(lines[i], "m_localizationKey: ");
      if (section.empty() || key.empty()) continue;
      AddReference(section, key, a_assetName, a_references);
    }
    if (lines[i].find(CLASS_TAG) == std::string::npos) continue;
    // In this form the key is 5 lines and the section 9 lines below the tag. A tag at index 20
    // reads 25 and 29, and the loop goes on at 30.
    if (i + 9 >= lines.size()) return;
    const std::string key = Behind(lines[i + 5], "- ");
    const std::string section = Behind(lines[i + 9], "- ");
    if (!section.empty() && !key.empty()) AddReference(section, key, a_assetName, a_references);
    i += 9;
  }
}

}  // namespace qorv
