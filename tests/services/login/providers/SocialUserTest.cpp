// Tests how pictures of users are loaded and converted.
#include "services/login/providers/SocialUser.h"

#include <gmock/gmock.h>

#include "engine/view/Texture.h"
#include "services/login/providers/ImageData.h"

namespace qorv {
namespace {

using testing::ElementsAre;

// User stands in for an account: it notes the requested sizes and keeps the callbacks until a test
// answers them.
struct SocialUserTest : testing::Test {
  ~SocialUserTest() override { user->answers.clear(); }  // the callbacks own the user (reference cycle)
  struct User final : SocialUser {
    void LoadImageFromAccount(ImageSize a_size, std::function<void(Ref<Texture>)> a_onLoaded) override {
      sizes.push_back(static_cast<int>(a_size));
      answers.push_back(std::move(a_onLoaded));
    }
    std::vector<int> sizes;
    std::vector<std::function<void(Ref<Texture>)>> answers;
  };
  void Load(const char* a_name, SocialUser::ImageSize a_size) {
    user->LoadImage(New<SocialUser::ImageLoadParams>(a_size),
                    [this, a_name](bool a_isLoaded) { told += a_isLoaded ? a_name : "-"; });
  }

  const Ref<User> user = New<User>();
  std::string told;
};

using enum SocialUser::ImageSize;

}  // namespace

TEST_F(SocialUserTest, SharesRequestsForSameSize) {
  // Small is requested for a, and c joins that request. The request for b has another size and
  // waits until the first is answered, so "ac" is told before b.
  Load("a", Small);
  Load("b", Normal);
  Load("c", Small);
  EXPECT_THAT(user->sizes, ElementsAre(0));
  user->answers[0](New<Texture>());
  EXPECT_EQ(told, "ac");
  EXPECT_THAT(user->sizes, ElementsAre(0, 1));
  user->answers[1](New<Texture>());
  // The picture in this size is present, so d is told at once without a request.
  Load("d", Normal);
  EXPECT_EQ(told, "acbd");
  // The picture at hand has another size, so a new request is needed, and its failure is reported
  // as "-".
  Load("e", Small);
  user->answers[2](nullptr);
  EXPECT_EQ(told, "acbd-");
  // Parameters of the base type carry no size, so the load fails immediately.
  user->LoadImage(New<SocialImageLoadParams>(), [this](bool a_isLoaded) { told += a_isLoaded ? "f" : "-"; });
  EXPECT_EQ(told, "acbd--");
}

// The caller of the running request still gets its result, but the picture isn't kept. The waiting
// request for b is dropped: no callback and no second request.
TEST_F(SocialUserTest, DiscardsPictureClearedWhileLoading) {
  Load("a", Small);
  Load("b", Normal);
  user->ClearImage();
  user->answers[0](New<Texture>());
  EXPECT_EQ(told, "a");
  EXPECT_FALSE(user->CachedImage());
  EXPECT_EQ(user->sizes.size(), 1U);
}

// A callback can request the picture again.
TEST_F(SocialUserTest, CallbackCanRequestPictureAgain) {
  // The finished request must be removed before its callbacks run. Otherwise the new call would
  // join it and wait for an answer that has already come.
  user->LoadImage(New<SocialUser::ImageLoadParams>(Small), [this](bool) { Load("a", Small); });
  user->answers[0](nullptr);
  ASSERT_EQ(user->answers.size(), 2U);
  user->answers[1](New<Texture>());
  EXPECT_EQ(told, "a");
}

struct Pixels {
  const char* format;
  int32_t width;
  int32_t height;
  std::string bytes;
  std::string seen;  // red, green and blue, bottom row first; ".": a transparent pixel
  friend void PrintTo(const Pixels& a_pixels, std::ostream* a_out) { *a_out << a_pixels.format << a_pixels.seen; }
};
struct ImageDataTest : testing::TestWithParam<Pixels> {};
// ARGB_8888 holds red, green, blue, alpha with the top row first, so "efgh" becomes the bottom row
// and "efgabc" is seen. BGRA32 swaps red and blue and keeps the row order. If bytes are missing,
// the affected pixel stays transparent. An invalid size or format gives a single transparent
// pixel; 2^20 times 2^20 pixels would overflow 32 bits.
INSTANTIATE_TEST_SUITE_P(Formats, ImageDataTest,
                         testing::Values(Pixels{"ARGB_8888", 1, 2, "abcdefgh", "efgabc"},
                                         Pixels{"BGRA32", 1, 2, "abcdefgh", "cbagfe"},
                                         Pixels{"ARGB_8888", 1, 2, "abcdef", ".abc"},
                                         Pixels{"ARGB_8888", 0, 2, "abcd", "."},
                                         Pixels{"BGRA32", 1 << 20, 1 << 20, "abcd", "."},
                                         Pixels{"BGRA32", 1, 2, "", "."}, Pixels{"PNG", 1, 2, "none", "."}));

TEST_P(ImageDataTest, ConvertsColorsAndRows) {
  const Pixels& pixels = GetParam();
  const Ref<Texture> texture = ImageData{pixels.width, pixels.height, pixels.format, pixels.bytes}.ToTexture2D();
  std::string seen;
  for (const Color32 colour : texture->Pixels()) {
    if (colour == Color32()) {
      seen += '.';
      continue;
    }
    // The fourth byte of the test data is not 255, so converted pixels must be opaque whatever
    // alpha they came with.
    EXPECT_EQ(colour.a, 255);
    for (const uint8_t part : {colour.r, colour.g, colour.b}) seen += static_cast<char>(part);
  }
  EXPECT_EQ(seen, pixels.seen);
}

}  // namespace qorv
