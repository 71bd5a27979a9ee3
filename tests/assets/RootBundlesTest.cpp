#include "assets/RootBundles.h"

#include <gmock/gmock.h>

#include "assets/BundleList.h"
#include "engine/content/Asset.h"
#include "engine/content/Bundle.h"
#include "engine/content/Packer.h"
#include "tests/engine/content/ContentFiles.h"

namespace qorv {
namespace {

using testing::ElementsAre;

TEST(RootBundles, ListAllBundlesOfARelease) {
  const ContentFiles files{
      {"bundles/Lang/a.txt", "A"},
      {"bundles/PE/b.txt", "B"},
      {"bundles.json", R"({"items": [{"m_name": "PE.ab", "m_version": 3, "m_requiredBundleNames": ["Lang.ab"]}]})"}};
  const std::string out = Folders::Files() + "/out";
  ASSERT_TRUE(PackContent(files.folder, out));
  WriteRootBundles(files.folder, out);
  const Ref<Bundle> root = Bundle::OpenFile(out + "/Player_Root.ab");
  const Ref<BMList> list = BMList::FromByteArray(root->Load<TextResource>("BundleManifest.bytes")->Bytes());
  ASSERT_EQ(list->items.size(), 3U);
  EXPECT_THAT(list->items[0]->m_zassets, ElementsAre("AssetManifest.bytes"));
  EXPECT_THAT(list->items[1]->m_requiredCodes, ElementsAre("UnlMainGame"));
  EXPECT_EQ(list->items[2]->m_version, 3);
  EXPECT_EQ(list->items[2]->m_size, Files::Size(out + "/PE.ab"));
  EXPECT_THAT(list->items[2]->m_requiredBundleNames, ElementsAre("Lang.ab"));
}

}  // namespace
}  // namespace qorv
