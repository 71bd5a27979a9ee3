#include <gtest/gtest.h>

#include <filesystem>

#include "foundation/files/Files.h"
#include "foundation/patterns/Pattern.h"

namespace qorv {

static bool HasText(const std::string& a_section, std::string_view a_key) {
  const std::string path = "content/resources/Strings/" + a_section + ".txt";
  if (!Files::Exists(path)) return false;
  const std::vector<std::string> lines = Files::ReadLines(path);  // keys and texts alternate
  for (size_t i = 0; i < lines.size(); i += 2) {
    if (lines[i] == a_key) return true;
  }
  return false;
}

// A missing text would otherwise only be noticed when the message appears in the game.
TEST(TextsInCode, ExistInContent) {
  const Pattern names(R"-(\bLocalizationText>?\(\s*"(\w+)",\s*"(\w+)"\s*[,)])-");
  int texts = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator("src")) {
    if (!entry.is_regular_file()) continue;
    const std::string code = Files::Read(entry.path());
    for (auto found = names.Find(code); found; found = names.Find(code, found->End())) {
      ++texts;
      EXPECT_TRUE(HasText(std::string(found->groups[1]), found->groups[2])) << entry.path() << ": " << found->Text();
    }
  }
  EXPECT_GT(texts, 20);
}

}  // namespace qorv
