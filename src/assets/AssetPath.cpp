/*
 * Normalises the text of a path once, in the constructor, and answers questions about it from the
 * result. m_nameIdx and m_extIdx mark where the file name and its extension begin, so they must be
 * computed again whenever m_path changes. StartsWith and IsExtension ignore case.
 */
#include "assets/AssetPath.h"

#include "foundation/files/Files.h"
#include "foundation/text/CompareText.h"
#include "foundation/text/Fill.h"
#include "foundation/text/Letters.h"
#include "foundation/types/Describe.h"
#include "foundation/types/FieldAttributes.h"

namespace qorv {

QORV_DESCRIBE_STRUCT(AssetPath) {
  // Stored paths are normalised when they are read.
  type.Property(
          "m_path", [](const AssetPath& a_path) { return a_path.m_path; },
          [](AssetPath& a_path, const std::string& a_text) { a_path = AssetPath(a_text); })
      .With(New<PropertyFlagsAttribute>());
}

AssetPath::AssetPath(std::string_view a_assetPath, std::string_view a_prefixFolder, bool a_pathIsOnlyDirectory) {
  while (a_assetPath.starts_with(' ')) a_assetPath.remove_prefix(1);
  while (a_assetPath.ends_with(' ')) a_assetPath.remove_suffix(1);
  std::string text(a_assetPath);
  if (a_pathIsOnlyDirectory) text += '/';
  if (!text.starts_with(ASSET_PATH)) text.insert(0, a_prefixFolder);
  // Both kinds of separator become '/', a run of them becomes one, and leading ones are dropped.
  // With an empty prefix, "/a//b.png" becomes "a/b.png".
  for (const char c : text) {
    if (c != '/' && c != '\\') {
      m_path += c;
    } else if (!m_path.empty() && m_path.back() != '/') {
      m_path += '/';
    }
  }
  // Without a '/', npos + 1 wraps to 0. For "a/b.png" the name begins at 2 and the extension at 3.
  // In "a.b/c" the dot belongs to the folder, so m_extIdx becomes the length, 5.
  m_nameIdx = m_path.rfind('/') + 1;
  m_extIdx = m_path.rfind('.');
  if (m_extIdx == std::string::npos || m_extIdx < m_nameIdx) m_extIdx = m_path.size();
}

AssetPath AssetPath::Combine(const AssetPath& a_path, std::initializer_list<std::string_view> a_parts) {
  if (a_parts.size() == 0) return a_path;
  // The file name of a_path is dropped: "a/b.png" with the parts "c" and "d.txt" gives the text
  // "a/c/d.txt".
  std::string text = a_path.IsEmpty() ? "" : a_path.Directory() + '/';
  for (const std::string_view part : a_parts) (text += part) += '/';
  text.pop_back();
  return ToAssetPath(text);
}

std::vector<std::string> AssetPath::ToStringArray(std::span<const AssetPath> a_paths) {
  std::vector<std::string> texts;
  for (const AssetPath& path : a_paths) {
    // Empty paths are left out, so positions in the result can differ from those in a_paths.
    if (!path.IsEmpty()) texts.push_back(path.m_path);
  }
  return texts;
}

bool AssetPath::StartsWith(std::string_view a_start) const {
  return EqualsIgnoreCase(std::string_view(m_path).substr(0, a_start.size()), a_start);
}

bool AssetPath::IsExtension(std::string_view a_ext) const {
  // Without the length check, the subtraction would wrap for a short path and substr would throw.
  return m_path.size() >= a_ext.size() &&
         EqualsIgnoreCase(std::string_view(m_path).substr(m_path.size() - a_ext.size()), a_ext);
}

std::string AssetPath::ShortPath() const {
  return IsAssetPath() ? m_path.substr(std::string_view(ASSET_PATH).size()) : m_path;
}

std::string AssetPath::FactoryPath() const {
  for (const std::string_view root : {BUNDLE_PATH, RESOURCE_PATH}) {
    if (StartsWith(root)) return m_path.substr(root.size());
  }
  return m_path;
}

std::string AssetPath::ToAlignedString(int32_t a_templateId) const {
  // Both formats start the folder in the same column, as 55 + 1 + 11 + 1 = 68. Eleven characters
  // hold even the longest id, -2147483648.
  return a_templateId == 0 ? Fill("{0,-68} {1}", FileName(), Directory())
                           : Fill("{0,-55}[{2,11}] {1}", FileName(), Directory(), a_templateId);
}

bool AssetPath::Exists() const {
  return Files::Exists(IsDirectory() ? Directory() : m_path);
}

bool AssetPath::CreateDirectory() const {
  if (Files::Exists(Directory())) return false;
  Files::MakeFolders(Directory());
  return true;
}

static int Sign(std::strong_ordering a_order) {
  return a_order < 0 ? -1 : a_order > 0 ? 1 : 0;
}

int AssetPath::CompareTo(const AssetPath& a_other) const {
  return Sign(CompareText(m_path, a_other.m_path));
}

int AssetPath::FileNameFirstComprarer::Compare(const AssetPath& a_x, const AssetPath& a_y) {
  return Sign(CompareText(a_x.FileNameSort(), AssetPath(a_y.FileNameSort()).Path()));
}

}  // namespace qorv
