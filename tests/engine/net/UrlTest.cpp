/*
 * Checks how Url parses, normalises, splits and resolves addresses, and how values are escaped for
 * queries and forms. The larger tests are tables of input and expected text, so another rule
 * usually needs just one more row. WebForm is covered too, as its body shows the same escaping as
 * EscapeUrl.
 */
#include "engine/net/Url.h"

#include <gtest/gtest.h>

#include "engine/net/WebForm.h"

namespace qorv {
namespace {

TEST(Url, AcceptsOnlyValidUrls) {
  for (const char* text : {"http://h", "https://u:p@h.example:8080/a?b#c", "file:///data/x", "mailto:a@b",
                           "http://[::1]:80/", "HTTP://h/with blank"}) {
    EXPECT_TRUE(Url::Parse(text)) << text;
  }
  // An http address needs a host, while file may leave it empty. A port must not exceed 65535, a
  // scheme starts with a letter, and blanks or line breaks are refused in a host although a path
  // may contain them.
  for (const char* text : {"", "h/a", "/a", "http:", "http:/a", "http://", "http:///a", "http://h:99999/",
                           "http://h:x/", "http://a b/", "http://a\r\nb/", "1http://h", "://h"}) {
    EXPECT_FALSE(Url::Parse(text)) << text;
  }
}

TEST(Url, NormalisesText) {
  // Scheme and host become lower case, user and path keep their case, and the default port is
  // dropped. An escape such as %41 stays as it is, but a % without two hex digits becomes %25.
  const std::pair<const char*, const char*> cases[] = {
      {"HTTPS://User@Example.COM:443/A/./b/../c?Q#F", "https://User@example.com/A/c?Q#F"},
      {"http://h", "http://h/"},
      {"http://h:80?x", "http://h/?x"},
      {"http://h:8080/../a/..", "http://h:8080/"},
      {"http://h/a b\r\n\xC3\xBC%zz%41", "http://h/a%20b%0D%0A%C3%BC%25zz%41"},
      {"mailto:a@b?subject=x y", "mailto:a@b?subject=x%20y"},
      {"file:///data/x", "file:///data/x"},
  };
  for (auto [text, canonical] : cases) EXPECT_EQ(Url::Parse(text)->Text(), canonical);
}

TEST(Url, ReturnsItsParts) {
  Url url = *Url::Parse("https://u:p@h:81/r1/Root%20+.ab?token=1#top");
  EXPECT_EQ(url.Scheme(), "https");
  EXPECT_EQ(url.Authority(), "u:p@h:81");
  EXPECT_EQ(url.Host(), "h");
  EXPECT_EQ(url.Path(), "/r1/Root%20+.ab");
  // Turns %20 into a blank but keeps the plus sign, which stands for a blank only in form data.
  EXPECT_EQ(url.FileName(), "Root +.ab");
  EXPECT_EQ(url.Query(), "?token=1");
  // The user and the fragment go as well, not just the query.
  EXPECT_EQ(url.WithoutQuery(), "https://h:81/r1/Root%20+.ab");
  EXPECT_EQ(Url::Parse("http://h/a/")->FileName(), "");
}

// The examples of RFC 3986, section 5.4.
TEST(Url, ResolvesReferences) {
  // A relative path replaces what follows the last slash, here d;p, and surplus .. steps stop at
  // the root.
  Url base = *Url::Parse("http://a/b/c/d;p?q");
  const std::pair<const char*, const char*> cases[] = {
      {"g:h", "g:h"},
      {"g", "http://a/b/c/g"},
      {"./g", "http://a/b/c/g"},
      {"g/", "http://a/b/c/g/"},
      {"/g", "http://a/g"},
      {"//g", "http://g/"},
      {"?y", "http://a/b/c/d;p?y"},
      {"g?y", "http://a/b/c/g?y"},
      {"#s", "http://a/b/c/d;p?q#s"},
      {"g?y#s", "http://a/b/c/g?y#s"},
      {";x", "http://a/b/c/;x"},
      {"", "http://a/b/c/d;p?q"},
      {".", "http://a/b/c/"},
      {"..", "http://a/b/"},
      {"../g", "http://a/b/g"},
      {"../../../g", "http://a/g"},
      {"/./g", "http://a/g"},
      {"g.", "http://a/b/c/g."},
      {"..g", "http://a/b/c/..g"},
      {"./g/.", "http://a/b/c/g/"},
      {"g;x=1/../y", "http://a/b/c/y"},
      {"g?y/../x", "http://a/b/c/g?y/../x"},
  };
  for (auto [reference, target] : cases) {
    std::optional<Url> url = base.Resolve(reference);
    ASSERT_TRUE(url) << reference;
    EXPECT_EQ(url->Text(), target) << reference;
  }
  EXPECT_EQ(Url::Parse("https://h/r1/")->Resolve("Root.ab")->Text(), "https://h/r1/Root.ab");
}

TEST(Url, EscapesAndUnescapesValues) {
  // Escaping works on bytes, so one two-byte UTF-8 character becomes two escapes.
  EXPECT_EQ(EscapeUrl("aZ09-_.* &=+%~\xC3\xBC"), "aZ09-_.*+%26%3D%2B%25%7E%C3%BC");
  EXPECT_EQ(UnescapeUrl("a+b%2b%C3%BC%"), "a b+\xC3\xBC%");
  // Incomplete escapes are kept as text, and decoding goes on after them.
  EXPECT_EQ(UnescapeUrl("%4%zz%41"), "%4%zzA");
}

TEST(WebForm, KeepsOrderAndRepeatedNames) {
  WebForm form;
  EXPECT_EQ(form.Body(), "");
  form.Add("a", "x y&z");
  form.Add("b", "\xC3\xBC");
  form.Add("a", 1);
  WebForm copy = form;
  copy.Add("token", "t");
  EXPECT_EQ(form.Body(), "a=x+y%26z&b=%C3%BC&a=1");
  EXPECT_EQ(copy.Body(), "a=x+y%26z&b=%C3%BC&a=1&token=t");
}

}  // namespace
}  // namespace qorv
