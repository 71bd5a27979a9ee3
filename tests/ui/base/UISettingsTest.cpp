#include "ui/base/UISettings.h"

#include <gmock/gmock.h>

#include "foundation/text/NumberFormat.h"
#include "tests/engine/content/ContentFiles.h"

namespace qorv {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

UISettings Read(ContentFiles::List a_files) {
  ContentFiles files(a_files);
  UISettings settings;
  settings.Load();
  return settings;
}

TEST(UISettings, ReadsPropertiesAndScreens) {
  UISettings settings = Read({{"resources/UIConfigSettings.txt", "2\nui.Speed = 3=4 \nPlain\n501\n502\n503\n0,,17,0"}});
  EXPECT_EQ(settings.Item("Speed"), "3=4");
  EXPECT_EQ(settings.Item("Plain"), "");
  EXPECT_EQ(settings.LoadingOverlayModalTID(), 501);
  EXPECT_EQ(settings.LoadingOverlayNonModalTID(), 502);
  EXPECT_EQ(settings.Item("MessageBoxTID"), "503");
  EXPECT_THAT(settings.LoadingScreenTIDs(), ElementsAre(17));
  std::map<std::string, std::string> all;
  settings.PopulateDictionary(all);
  EXPECT_THAT(all, testing::Contains(Pair("ui.Speed", "3=4")));
  EXPECT_THAT(all, testing::Contains(Pair("ui.MessageBoxTID", "503")));
}

TEST(UISettings, CountsEmptyLinesAsProperties) {
  const UISettings settings = Read({{"resources/UIConfigSettings.txt", "3\n\nA=1\nMessageBoxTID=9\n1\n2\n3"}});
  EXPECT_EQ(settings.LoadingOverlayModalTID(), 1);
  EXPECT_EQ(settings.Item("MessageBoxTID"), "3");
  EXPECT_THAT(settings.LoadingScreenTIDs(), IsEmpty());
}

TEST(UISettings, FallsBackToOlderFiles) {
  const UISettings settings = Read({{"resources/UISettings.txt", "A=1\nB=2\nC=3"}, {"resources/UI.txt", "1\n2\n3\n4"}});
  EXPECT_EQ(settings.Item("B"), "2");
  EXPECT_EQ(settings.Item("C"), "");
  EXPECT_EQ(settings.MessageBoxTID(), 3);
  EXPECT_THAT(settings.LoadingScreenTIDs(), ElementsAre(4));
  EXPECT_TRUE(Read({}).IsValid());
}

TEST(UISettings, ThrowsOnInvalidNumbers) {
  for (const char* text : {"", "x", "0\n1\n2", "0\n1\n2\nx", "0\n1\n2\n3\n4,x"}) {
    EXPECT_THROW(Read({{"resources/UIConfigSettings.txt", text}}), FormatError) << text;
  }
}

}  // namespace
}  // namespace qorv
