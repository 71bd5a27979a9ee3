#include "ui/web/WebPage.h"

#include <gtest/gtest.h>

namespace qorv {

void PrintTo(const WebPage& a_page, std::ostream* a_out) {
  *a_out << a_page.title << " | ";
  for (const auto& [text, isHeading] : a_page.paragraphs) *a_out << (isHeading ? "[" + text + "]" : text);
  for (const auto& [caption, address] : a_page.links) *a_out << " | " << caption << " > " << address;
}

namespace {

TEST(WebPage, ExtractsTitleTextAndLinks) {
  const std::pair<const char*, const char*> cases[] = {
      {"", " | "},
      {"Plain  text,\n1 < 2 &amp; 3", "Plain text, 1 < 2 & 3 | "},
      {"<!doctype html><title> News\n </title><h1>News</h1><p>All roads<br>are <b>open</b>.</p>",
       "News | All roads\nare open."},
      {"<TITLE>A</TITLE><style>p > b {}</style><script>if (a<b) '</p>';</script><!-- <p>no</p> --><ul><li>x<li>y</ul>",
       "A | • x\n• y"},
      {"<title>A</title><p>First.<h2>One</h2><ul><li>x</ul><p>y<br>z<H3>Two", "A | First.[One]• xy\nz[Two]"},
      {"<title>A</title><p>Read <a class='x' href='r.html?a=1&amp;b'>the <i>rules</i></a> first.</p>"
       "<div><a href=shop://x>Buy</a> <a data-href=\"no\" href=\"q\"><img></a></div>",
       "A | Read the rules first. | the rules > r.html?a=1&b | Buy > shop://x | q > q"},
      {"<title>A</title>&#8222;&#x41;&#0;&nope; &#xD800; &lt;size=90&gt;", "A | „A&#0;&nope; &#xD800; <size=90>"},
      {"<title>A", "A | "},
      {"<title>A</title><p>cut <a href=\"x", "A | cut | x > x"},
      {"<title>A</title><a href=>b</a><a", "A | b"},
      {"<title>A</title><a title='\xff\xff\xff\xff\xff\xff' HREF=x>b</a>", "A |  | b > x"},
  };
  for (const auto& [html, seen] : cases) {
    EXPECT_EQ(testing::PrintToString(WebPage::Read(html)), seen) << html;
  }
}

}  // namespace
}  // namespace qorv
