/*
 * Packs a small content folder into bundle files and checks what can be read back from them. The
 * fixture writes the folder anew for a test, PackContent turns it into files below "out", and
 * Bundle opens those files. Tests of loading then point Content at another folder, so that a
 * result can be traced to the bundle and not to the unpacked source. Other tests build bundle
 * bytes by hand and damage them, or add one conflicting file and expect packing to fail without
 * output.
 */
#include "engine/content/Bundle.h"

#include <gmock/gmock.h>

#include "driver/TestClock.h"
#include "engine/content/Asset.h"
#include "engine/content/Packer.h"
#include "engine/scene/Scenes.h"
#include "foundation/files/Cipher.h"
#include "foundation/text/ByteText.h"
#include "foundation/types/Describe.h"
#include "tests/engine/content/ContentFiles.h"
#include "tests/support/LogLines.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class Badge final : public Component {
  QORV_TYPE(Badge, Component)
 public:
  // Written as "@13" in Badge.tree, which names the asset by its template id instead of its
  // address. A test that reads color 7 through this field has therefore followed the id to
  // Red.data.
  Ref<DataAsset> looks;
};
class BadgeLooks final : public DataAsset {
  QORV_TYPE(BadgeLooks, DataAsset)
 public:
  int color = 0;
};
QORV_DESCRIBE(Badge) {
  QORV_FIELDS(looks);
}
QORV_DESCRIBE(BadgeLooks) {
  QORV_FIELDS(color);
}

struct BundleTest : testing::Test {
  TestClock clock;
  LogLines logged;
  // The ids 12 and 13, the scene name Lobby and the file name Notes.txt are reused by the conflict
  // cases below, so changing them here changes what those cases collide with. Notes.txt is long
  // and uniform to make compression visible in the size of the bundle.
  ContentFiles files{
      {"resources/Texts/Hello.txt", "Hello"},
      {"bundles/Login/Badge.tree", R"({"id": 12, "name": "Badge", "parts": [{"type": "Badge", "looks": "@13"}]})"},
      {"bundles/Login/Looks/Red.data", R"({"id": 13, "type": "BadgeLooks", "color": 7})"},
      {"bundles/Login/Lobby.scene", R"([{"use": "@Login/Badge", "name": "Door"}])"},
      {"bundles/Login/Notes.txt", std::string(100000, 'n')}};
  const std::string out = Folders::Files() + "/out";
};

TEST_F(BundleTest, LoadsPackedFiles) {
  ASSERT_TRUE(PackContent(files.folder, out)) << logged.Text();
  EXPECT_THAT(Files::List(out), ElementsAre("Common", "Login.ab", "Manifest.ab"));
  // The notes alone have 100,000 bytes, so a file below 2,000 bytes shows that the contents are
  // compressed.
  EXPECT_LT(Files::Size(out + "/Login.ab"), 2000);
  const std::string bytes = Files::Read(out + "/Login.ab");
  // Packing the same content again has to give identical bytes, which also shows that existing
  // output may be overwritten.
  ASSERT_TRUE(PackContent(files.folder, out));
  EXPECT_EQ(Files::Read(out + "/Login.ab"), bytes);

  // Content now looks at a folder without these files, so the loads below can succeed only through
  // the bundle.
  Content::SetFolder(Folders::Files() + "/none");
  const Ref<Bundle> bundle = Bundle::OpenFile(out + "/Login.ab");
  ASSERT_TRUE(bundle);
  const Ref<Badge> badge = bundle->Load<Badge>("Badge.tree");
  ASSERT_TRUE(badge) << logged.Text();
  EXPECT_EQ(As<BadgeLooks>(badge->looks)->color, 7);
  EXPECT_EQ(bundle->Load<TextResource>("Notes.txt")->Bytes().size(), 100000u);
  // A file of another type gives null, and so does Hello.txt, which lies in resources and is not
  // part of this bundle.
  EXPECT_FALSE(bundle->Load<TextResource>("Badge.tree"));
  EXPECT_FALSE(bundle->Load<TextResource>("Hello.txt"));

  EXPECT_THAT(bundle->SceneNames(), ElementsAre("Lobby"));
  Scenes::Load("Lobby");
  TestClock::Frames(1);
  EXPECT_TRUE(Scenes::Find("Door")) << logged.Text();
}

TEST_F(BundleTest, ReplacesShippedAssets) {
  PackContent(files.folder, out);
  const std::string program = Folders::Files() + "/program";
  Files::MakeFolders(program + "/resources/Login");
  // This file has the same address and id as the packed badge but no parts. Finding a Badge on the
  // door therefore proves that the open bundle takes precedence over the shipped file.
  Files::Replace(program + "/resources/Login/Badge.tree", R"({"id": 12, "name": "Old"})");
  Content::SetFolder(program);
  const Ref<Bundle> bundle = Bundle::OpenFile(out + "/Login.ab");
  Scenes::Load("Lobby");
  TestClock::Frames(1);
  EXPECT_TRUE(Scenes::Find("Door")->Get<Badge>());
}

TEST_F(BundleTest, UnloadKeepsOrDestroysLoadedAssets) {
  PackContent(files.folder, out);
  Content::SetFolder(Folders::Files() + "/none");
  const Ref<Bundle> first = Bundle::OpenFile(out + "/Login.ab");
  const Ref<BadgeLooks> kept = first->Load<BadgeLooks>("Red.data");
  // Still pending when the bundle is unloaded. The operation has to finish in the next frame with
  // a null result instead of waiting forever.
  const Ref<Operation> late = first->LoadLater<Badge>("Badge.tree");
  first->Unload(Bundle::Taken::Keep);
  // The first call already released the bundle with Keep, so this second one must not destroy what
  // was kept.
  first->Unload(Bundle::Taken::Destroy);
  EXPECT_TRUE(kept);
  EXPECT_FALSE(first->Load<BadgeLooks>("Red.data"));
  TestClock::Frames(1);
  EXPECT_TRUE(late->Done() && !late->Result());

  const Ref<Bundle> second = Bundle::OpenFile(out + "/Login.ab");
  const Ref<BadgeLooks> ended = second->Load<BadgeLooks>("Red.data");
  EXPECT_NE(ended, kept);
  second->Unload(Bundle::Taken::Destroy);
  // The reference is still held here, but it tests as false because the asset itself was
  // destroyed.
  EXPECT_FALSE(ended);
}

TEST_F(BundleTest, RejectsDamagedData) {
  const std::string bytes = Bundle::Write({{"A.txt", 0, "Some text"}, {"B.txt", 3, ""}});
  std::string error;
  EXPECT_TRUE(Bundle::Open(bytes, &error));
  // Flips one bit in each byte in turn. Damage in the first four bytes hits the format mark, and
  // damage anywhere later, including the stored checksum, is a CRC mismatch. Each shorter prefix,
  // starting with the empty one, must be rejected too.
  for (size_t i = 0; i < bytes.size(); ++i) {
    std::string damaged = bytes;
    damaged[i] ^= 4;
    EXPECT_FALSE(Bundle::Open(damaged, &error)) << i;
    EXPECT_THAT(error, HasSubstr(i < 4 ? "not a bundle" : "CRC Mismatch"));
    EXPECT_FALSE(Bundle::Open(bytes.substr(0, i)));
  }
  EXPECT_FALSE(Bundle::OpenFile(out + "/none.ab", &error));
}

TEST_F(BundleTest, RejectsInvalidLengths) {
  // Ten packed bytes claim to hold 100,000, a factor of 10,000. In the second case 400,000 bytes
  // claim 314,572,800, a factor of about 786 but a very large total.
  const std::pair<uint32_t, uint32_t> cases[] = {{10, 100'000}, {400'000, 300 << 20}};
  for (const auto& [packedLength, length] : cases) {
    ByteWriter files;
    files.Number(1);
    files.Text("A.txt");
    for (const uint32_t number : {0u, packedLength, length}) files.Number(number);
    files.bytes.append(packedLength, 'x');
    ByteWriter whole{"QAB1"};
    // The checksum has to be correct, otherwise opening would stop at the CRC and not reach the
    // lengths.
    whole.Number(Cipher::Crc32(files.bytes));
    std::string error;
    EXPECT_FALSE(Bundle::Open(whole.bytes + files.bytes, &error));
    EXPECT_EQ(error, "A.txt has an invalid length");
  }
}

TEST_F(BundleTest, PacksNothingIfAFileIsInvalid) {
  const struct {
    const char* path;
    const char* text;
    const char* fault;
  } cases[] = {
      {"resources/Twin.data", R"({"id": 13, "type": "BadgeLooks"})", "have the same template id 13"},
      {"bundles/Login/Badge.data", "\n{\"id\": 12, \"type\": \"BadgeLooks\"}", "have the same template id 12"},
      {"resources/Null.data", R"({"id": 0, "type": "BadgeLooks"})", "0 is not a template id"},
      {"resources/Typo.data", R"({"type": "BadgeLooks", "colour": 1})", "Typo.data: .colour"},
      {"scenes/Lobby.scene", "[]", "are scenes with the same name"},
      {"scenes/Bad.scene", "[{\"kids\": 1}]", "Bad.scene: #"},
      {"resources/Notes.txt", "", "have the same file name"},
      {"resources/Login/Notes.txt", "", "have the same address"},
  };
  // Each case adds one file to otherwise valid content and deletes it again, so that the next case
  // fails for its own reason. Only text logged since the start of the case is searched.
  for (const auto& [path, text, fault] : cases) {
    files.Write({{path, text}});
    const size_t before = logged.Text().size();
    EXPECT_FALSE(PackContent(files.folder, out)) << path;
    EXPECT_THAT(logged.Text().substr(before), HasSubstr(fault));
    EXPECT_FALSE(Files::Exists(out));
    Files::Delete(files.folder + "/" + path);
  }
}

TEST_F(BundleTest, ProvidesTemplateIdsOfUnpackedContent) {
  const Ref<TextResource> unpacked = Content::Load<TextResource>("Common/AssetManifest");
  ASSERT_TRUE(unpacked);
  PackContent(files.folder, out);
  EXPECT_EQ(Files::Read(out + "/Common/AssetManifest.bytes"), unpacked->Bytes());
  // The table starts with the count 2 in four bytes, lowest byte first. Each entry has a four-byte
  // id, a length byte and the address: 4 + (4 + 1 + 16) + (4 + 1 + 20) = 50. The size is passed
  // explicitly because the text contains zero bytes.
  EXPECT_EQ(unpacked->Bytes(), std::string("\2\0\0\0\14\0\0\0\20Login/Badge.tree\15\0\0\0\24Login/Looks/Red.data", 50));

  // A damaged table of template ids is rebuilt.
  files.Write({{"resources/Common/AssetManifest.bytes", "\2\0"}});
  // The file ends inside the four-byte count, so the ids must come from the content files
  // themselves, with one message in the log.
  EXPECT_EQ(Content::Ids().at(12), "Login/Badge.tree");
  EXPECT_EQ(logged.Count("Common/AssetManifest.bytes: "), 1u);
}

}  // namespace
}  // namespace qorv
