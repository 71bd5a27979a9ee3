#include "assets/AssetPath.h"

#include <gtest/gtest.h>

namespace qorv {
namespace {

TEST(AssetPath, NormalisesPaths) {
  struct Case {
    std::string_view text, prefix;
    std::string path, directory, fileName, extension;
  };
  for (const Case& c : std::initializer_list<Case>{
           {"  UI\\\\Title.v2.png ", "Assets/Bundles/", "Assets/Bundles/UI/Title.v2.png", "Assets/Bundles/UI/",
            "Title.v2.png", ".png"},
           {"/UI//Title", "", "UI/Title", "UI/", "Title", ""},
           {"v1.2/Title", "", "v1.2/Title", "v1.2/", "Title", ""},
           {"Title.png", "", "Title.png", "", "Title.png", ".png"},
           {"Assets/UI/a.b", "Assets/Bundles/", "Assets/UI/a.b", "Assets/UI/", "a.b", ".b"},
           {"assets/a", "Assets\\Resources\\", "Assets/Resources/assets/a", "Assets/Resources/assets/", "a", ""},
           {"UI/", "", "UI/", "UI/", "", ""},
           {"\tUI", "", "\tUI", "", "\tUI", ""},
           {" // ", "", "", "", "", ""}}) {
    const AssetPath path(c.text, c.prefix);
    EXPECT_EQ(path.Path(), c.path);
    EXPECT_EQ(path.Directory(), c.directory);
    EXPECT_EQ(path.FileName(), c.fileName);
    EXPECT_EQ(path.Extension(), c.extension);
    EXPECT_EQ(path.HasExtension(), !c.extension.empty());
    EXPECT_EQ(path.PathWithoutExtension() + path.Extension(), c.path);
    EXPECT_EQ(path.FileNameWithoutExtension() + path.Extension(), c.fileName);
  }
}

TEST(AssetPath, ConvertsBetweenForms) {
  EXPECT_EQ(AssetPath("assets/BUNDLES/UI/a.png").FactoryPath(), "UI/a.png");
  EXPECT_EQ(AssetPath("Assets/Resources/a.png").FactoryPath(), "a.png");
  EXPECT_EQ(AssetPath("Assets/Scenes/a").FactoryPath(), "Assets/Scenes/a");
  EXPECT_EQ(AssetPath("Assets/Scenes/a").ShortPath(), "Scenes/a");
  EXPECT_EQ(AssetPath("UI/a").ToBundlePath(), AssetPath("Assets/Bundles/UI/a"));
  EXPECT_EQ(AssetPath("Assets/UI/a").ToBundlePath(), AssetPath("Assets/UI/a"));
  EXPECT_TRUE(AssetPath("UI/a.PNG").IsExtension(".png"));
  EXPECT_TRUE(AssetPath("UI", true).IsDirectory());
  EXPECT_EQ(AssetPath("Assets", "Assets/Bundles/", true).Path(), "Assets/");
  EXPECT_EQ(AssetPath::Combine({"UI", "a.png"}).Path(), "Assets/UI/a.png");
  EXPECT_EQ(AssetPath::Combine({"Assets", "UI", "a.png"}).Path(), "Assets/UI/a.png");
  EXPECT_EQ(AssetPath::Combine(AssetPath("UI/b.png"), {"a.png"}).Path(), "Assets/UI/a.png");
  EXPECT_EQ(AssetPath::Combine(AssetPath("UI/b.png"), {}).Path(), "UI/b.png");
  EXPECT_EQ(AssetPath("UI/a").ToAlignedString(), "a" + std::string(68, ' ') + "UI/");
  EXPECT_EQ(AssetPath("UI/a").ToAlignedString(-7), "a" + std::string(54, ' ') + "[         -7] UI/");
  EXPECT_LT(AssetPath::FileNameFirstComprarer::Compare(AssetPath("z/a"), AssetPath("a/b")), 0);
}

}  // namespace
}  // namespace qorv
