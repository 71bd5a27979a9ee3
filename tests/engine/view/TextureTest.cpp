#include "engine/view/Texture.h"

#include <gtest/gtest.h>

#include "driver/TestClock.h"
#include "engine/view/PictureFile.h"
#include "engine/view/Sprite.h"
#include "foundation/files/Files.h"
#include "tests/support/LogLines.h"

#ifdef __SANITIZE_ADDRESS__
extern "C" size_t __sanitizer_get_current_allocated_bytes();
#else
static size_t __sanitizer_get_current_allocated_bytes() {
  return 0;
}
#endif

namespace qorv {
namespace {

constexpr Color32 c_red(255, 0, 0);
constexpr Color32 c_halfGreen(0, 255, 0, 128);

std::string Png(int a_width, int a_height) {
  PixelRows picture{a_width, a_height, {}};
  for (int i = 0; i < a_width * a_height; ++i) {
    picture.pixels.push_back(Color32(static_cast<uint8_t>(i * 7), static_cast<uint8_t>(i / 3), 0));
  }
  return PictureFile::WritePng(picture);
}

// Creates a PNG file whose header contains a different size and a valid checksum.
std::string PngThatClaims(uint32_t a_side) {
  std::string file = Png(4, 4);
  for (size_t at : {16u, 20u}) {
    for (size_t i = 0; i < 4; ++i) file[at + i] = static_cast<char>(a_side >> (24 - 8 * i));
  }
  return file;
}

TEST(Texture, ReadsAndWritesLowestRowFirst) {
  Ref<Texture> texture = Texture::Make(2, 2);
  texture->SetPixels({c_red, c_red, c_halfGreen, c_halfGreen});
  Ref<Texture> read = Texture::Decode(texture->ToPng(), "Flag");
  ASSERT_TRUE(read);
  EXPECT_EQ(read->Pixels(), texture->Pixels());
  EXPECT_EQ(read->Name(), "Flag");
}

TEST(Texture, ReadsOnlyCompleteJpegFiles) {
  std::string file = Files::Read("tests/engine/view/RedOverBlue.jpg");
  Ref<Texture> texture = Texture::Decode(file);
  ASSERT_TRUE(texture);
  EXPECT_EQ(texture->Width(), 16);
  EXPECT_GT(texture->Pixels().front().b, 200) << "the lowest row comes first";
  EXPECT_GT(texture->Pixels().back().r, 200);
  EXPECT_FALSE(Texture::Decode(file.substr(0, file.size() / 2)));

  // A Huffman table with 510 codes at the start of the file. The maximum is 256.
  std::string table("\xFF\xC4\x02\x11\x00\xFF\xFF", 7);
  table.append(14 + 510, '\0');
  file.insert(2, table);
  EXPECT_FALSE(Texture::Decode(file));
  EXPECT_FALSE(Texture::Decode(Files::Read("tests/engine/view/NoTables.jpg"))) << "its tables of codes never come";
}

TEST(Texture, RejectsDamagedPicturesWithOneLogLine) {
  const std::string whole = Png(400, 400);
  std::string flipped = whole;
  flipped[flipped.size() / 2] ^= 1;
  const struct {
    const char* what;
    std::string file;
  } cases[] = {
      {"cut in half", whole.substr(0, whole.size() / 2)},
      {"cut within the head", whole.substr(0, 20)},
      {"one wrong bit", flipped},
      {"claims 100,000 pixels a side", PngThatClaims(100000)},
      {"claims more than its data hold", PngThatClaims(4096)},
      {"nothing", ""},
      {"a text", "<html>no such picture</html>"},
  };
  for (const auto& [what, file] : cases) {
    LogLines log;
    const size_t before = __sanitizer_get_current_allocated_bytes();
    EXPECT_FALSE(Texture::Decode(file)) << what;
    EXPECT_LT(__sanitizer_get_current_allocated_bytes(), before + 10000) << what;
    EXPECT_EQ(log.Count("cannot be shown"), 1u) << what;
  }
  Ref<Texture> kept = Texture::Decode(whole);
  EXPECT_FALSE(kept->Load(flipped));
  EXPECT_EQ(kept->Width(), 400) << "a bad file leaves the picture as it was";
}

TEST(Texture, DecodeLaterKnowsSizeImmediately) {
  const Ref<Texture> whole = Texture::Decode(Png(7, 5));
  const Ref<Texture> later = Texture::DecodeLater(Png(7, 5), "Flag");
  ASSERT_TRUE(later);
  EXPECT_EQ(later->Width(), 7);
  EXPECT_EQ(later->Height(), 5);
  EXPECT_EQ(later->Pixels(), whole->Pixels());

  const std::string photo = Files::Read("tests/engine/view/RedOverBlue.jpg");
  const Ref<Texture> laterPhoto = Texture::DecodeLater(photo, "Photo");
  EXPECT_EQ(laterPhoto->Width(), 16);
  EXPECT_EQ(laterPhoto->Pixels(), Texture::Decode(photo)->Pixels());

  LogLines log;
  const std::string file = Png(400, 400);
  const Ref<Texture> damaged = Texture::DecodeLater(file.substr(0, file.size() / 2), "Half");
  ASSERT_TRUE(damaged);
  EXPECT_FALSE(damaged->IsValid());
  EXPECT_EQ(damaged->Pixels(), std::vector<Color32>(400 * 400)) << "clear";
  EXPECT_EQ(log.Count("cannot be shown"), 1u);
  EXPECT_FALSE(Texture::DecodeLater("no picture", ""));

  const Ref<Texture> dropped = Texture::DecodeLater(Png(7, 5), "Drawn");
  dropped->DropCopy();
  EXPECT_EQ(dropped->PixelsToDraw(), whole->Pixels());
}

TEST(Texture, RejectsInvalidSizes) {
  EXPECT_FALSE(Texture::Make(0, 5));
  EXPECT_FALSE(Texture::Make(5, 4097));
  EXPECT_FALSE(CameraPicture::Make(-1, 5));
  EXPECT_THROW(Texture::Make(2, 2)->SetPixels({c_red}), std::invalid_argument);
}

TEST(Texture, FreesDroppedCopyAfterFrame) {
  TestClock clock;
  Ref<Texture> texture = Texture::Make(100, 100);
  texture->DropCopy();
  EXPECT_THROW(texture->Pixels(), std::logic_error);
  EXPECT_FALSE(texture->PixelsToDraw().empty()) << "the window may still take its copy";
  FrameLoop::Step(0.1f);
  EXPECT_TRUE(texture->PixelsToDraw().empty());
  EXPECT_EQ(texture->Width(), 100);
  EXPECT_TRUE(texture->Load(Png(3, 3))) << "a new picture can be read again";
  EXPECT_EQ(texture->Pixels().size(), 9u);
}

TEST(Sprite, CoversWholeTextureByDefault) {
  EXPECT_FALSE(Sprite::Make(nullptr));
  Ref<Sprite> sprite = Sprite::Make(Texture::Make(64, 32));
  EXPECT_EQ(sprite->Part(), Rect(0, 0, 64, 32));
  sprite->SetPart({8, 0, 8, 8});
  EXPECT_EQ(sprite->Part(), Rect(8, 0, 8, 8));
}

}  // namespace
}  // namespace qorv
