// The path of an asset with forward slashes, as used in manifests, settings and code. The project form starts with
// "Assets/Bundles/" or "Assets/Resources/". The factory form omits that prefix and is used for loading. Comparisons of
// whole paths are case-sensitive, tests for prefixes and extensions are not.
#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Object.h"

namespace qorv {

class AssetPath {
  QORV_STRUCT(AssetPath)

  static constexpr const char* ASSET_FOLDER = "Assets";
  static constexpr const char* ASSET_PATH = "Assets/";
  static constexpr const char* BUNDLE_FOLDER = "Bundles";
  static constexpr const char* BUNDLE_PATH = "Assets/Bundles/";
  static constexpr const char* DEFAULT_EDITOR_RESOURCES_FOLDER = "Editor Default Resources";
  static constexpr const char* DEFAULT_EDITOR_RESOURCES_PATH = "Assets/Editor Default Resources/";
  static constexpr const char* GIZMOS_PATH = "Assets/Gizmos/";
  static constexpr const char* PLUGINS_PATH = "Assets/Plugins/";
  static constexpr const char* RESOURCE_FOLDER = "Resources";
  static constexpr const char* RESOURCE_PATH = "Assets/Resources/";
  static constexpr const char* SCENE_FOLDER = "Scenes";
  static constexpr const char* SCENE_PATH = "Assets/Scenes/";
  static constexpr const char* BUILD_REFERENCE_PATH = "Assets/Bundles/BuildRef/";

  static constexpr const char* ASSET_EXT = ".asset";
  static constexpr const char* BUNDLE_EXT = ".ab";
  static constexpr const char* JSON_EXT = ".json";
  static constexpr const char* META_EXT = ".meta";
  static constexpr const char* TEXT_EXT = ".txt";
  static constexpr const char* XML_EXT = ".xml";
  static constexpr const char* OBJECT_TEMPLATE_EXT = ".tree";
  static constexpr const char* SOURCE_EXT = ".cpp";
  static constexpr const char* SCENE_EXT = ".scene";

  AssetPath() = default;
  // Adds the prefix unless the path starts with "Assets/". Appends a slash if the path is a directory.
  AssetPath(std::string_view a_assetPath, std::string_view a_prefixFolder = "", bool a_pathIsOnlyDirectory = false);
  AssetPath(std::string_view a_assetPath, std::same_as<bool> auto a_pathIsOnlyDirectory)
      : AssetPath(a_assetPath, "", a_pathIsOnlyDirectory) {}

  static AssetPath ToAssetPath(std::string_view a_path) { return {a_path, ASSET_PATH}; }
  static AssetPath ToBundlePath(std::string_view a_path) { return {a_path, BUNDLE_PATH}; }
  static AssetPath ToResourcePath(std::string_view a_path) { return {a_path, RESOURCE_PATH}; }
  static AssetPath ToScenePath(std::string_view a_path) { return {a_path, SCENE_PATH}; }
  // These functions do not change paths in project form.
  AssetPath ToAssetPath() const { return IsAssetPath() ? *this : ToAssetPath(m_path); }
  AssetPath ToBundlePath() const { return IsAssetPath() ? *this : ToBundlePath(m_path); }
  AssetPath ToResourcePath() const { return IsAssetPath() ? *this : ToResourcePath(m_path); }
  AssetPath ToScenePath() const { return IsAssetPath() ? *this : ToScenePath(m_path); }
  std::string ToFileSystemPath() const { return ToAssetPath().m_path; }

  // Appends the parts to the directory of the path and returns the project form. Without parts, returns the path
  // itself.
  static AssetPath Combine(const AssetPath& a_path, std::initializer_list<std::string_view> a_parts);
  static AssetPath Combine(std::initializer_list<std::string_view> a_parts) { return Combine(AssetPath(), a_parts); }
  static std::vector<std::string> ToStringArray(std::span<const AssetPath> a_paths);  // omits empty paths

  const std::string& Path() const& { return m_path; }
  std::string Path() && { return std::move(m_path); }
  const std::string& ToString() const& { return m_path; }
  std::string ToString() && { return std::move(m_path); }
  std::string Directory() const { return m_path.substr(0, m_nameIdx); }  // including the slash at its end
  std::string FileName() const { return m_path.substr(m_nameIdx); }
  std::string Extension() const { return m_path.substr(m_extIdx); }  // including the dot
  std::string PathWithoutExtension() const { return m_path.substr(0, m_extIdx); }
  std::string FileNameWithoutExtension() const { return m_path.substr(m_nameIdx, m_extIdx - m_nameIdx); }
  std::string ShortPath() const;    // without "Assets/"
  std::string FactoryPath() const;  // without "Assets/Bundles/" or "Assets/Resources/"
  std::string FileNameSort() const { return FileName() + ", " + Directory(); }
  // Returns a line for a table of assets. If a_templateId is 0, it is omitted.
  std::string ToAlignedString(int32_t a_templateId = 0) const;

  bool IsEmpty() const { return m_path.empty(); }
  bool IsDirectory() const { return m_nameIdx >= m_path.size(); }
  bool HasExtension() const { return m_extIdx < m_path.size(); }
  bool IsAssetPath() const { return StartsWith(ASSET_PATH); }
  bool IsRelativePath() const { return !IsAssetPath(); }
  bool IsEditorDefaultResourcesPath() const { return StartsWith(DEFAULT_EDITOR_RESOURCES_PATH); }
  bool IsGizmosPath() const { return StartsWith(GIZMOS_PATH); }
  bool IsPluginsPath() const { return StartsWith(PLUGINS_PATH); }
  bool IsExtension(std::string_view a_ext) const;
  bool IsAsset() const { return IsExtension(ASSET_EXT); }
  bool IsMeta() const { return IsExtension(META_EXT); }
  bool IsObjectTemplate() const { return IsExtension(OBJECT_TEMPLATE_EXT); }
  bool IsCode() const { return IsExtension(SOURCE_EXT); }
  bool IsScene() const { return IsExtension(SCENE_EXT); }

  // These functions access the disk. For tools.
  bool Exists() const;
  bool CreateDirectory() const;  // returns false if the directory exists already

  bool operator==(const AssetPath& a_other) const { return m_path == a_other.m_path; }
  int CompareTo(const AssetPath& a_other) const;  // compares with CompareText

  // Orders by file name, then by folder.
  struct FileNameFirstComprarer {
    static int Compare(const AssetPath& a_x, const AssetPath& a_y);
  };

 private:
  bool StartsWith(std::string_view a_start) const;

  std::string m_path;
  size_t m_nameIdx = 0;
  size_t m_extIdx = 0;  // the length of the path if there is no extension
};

}  // namespace qorv

template <>
struct std::hash<qorv::AssetPath> {
  size_t operator()(const qorv::AssetPath& a_path) const noexcept { return std::hash<std::string>()(a_path.Path()); }
};
