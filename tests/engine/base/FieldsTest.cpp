/*
 * Sends structs that are described by the field macros through JSON and through text, and checks
 * what their type descriptions tell about names, offsets and references. The structs range from an
 * empty one to one with a base, lists and nested structs. Read changes a value in place, so the
 * tests look at what stays as well as at what arrives.
 */
#include "engine/base/fields.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/json.h"
#include "engine/base/names.h"
#include "engine/base/text.h"

namespace {

using testing::ElementsAre;

// Names without a number count on from the one before, so 蓝 is 2 and 裁判 is 11. 3 to 9 have no
// name.
ENUM(Team, 红 = 1, 蓝, 观众 = 10, 裁判)

struct Drop {
  int id = 0;
  Vec3 place{0};
  FIELDS(id, place)
};
struct Nothing {
  FIELDS()
};
struct Base {
  // The narrow types make range checks visible: 128 does not fit here, nor does -1 into port.
  int8_t small = 1;
  uint16_t port = 2;
  FIELDS(small, port)
};
struct Everything : Base {
  bool on = false;
  Team team = Team::红;
  float speed = 0;
  double exact = 0;
  std::string name;
  Colour colour;
  Quat turn{1, 0, 0, 0};
  std::vector<Drop> drops;
  std::vector<int> numbers;
  Drop last;
  Nothing nothing;
  // Takes in the fields of Base too, so small and port travel with the rest.
  FIELDS_AFTER(Base, on, team, speed, exact, name, colour, turn, drops, numbers, last, nothing)
};
// Refers to its own type, so the description of Node is needed while it is being made.
struct Node : Tracked {
  Ref<Node> next;
  std::shared_ptr<Drop> asset;
  FIELDS(next, asset)
};

TEST(Fields, TravelAsJson) {
  Everything sent;
  sent.small = -128;
  sent.port = 65535;
  sent.on = true;
  sent.team = Team::裁判;
  sent.speed = 0.1f;
  sent.exact = 1.0 / 3;
  sent.name = "墨鱼";
  sent.colour = Colour::Bytes(255, 136, 0, 128);
  sent.turn = Euler(30, 90, 0);
  sent.drops = {{1, {1, 2.5f, -3}}, {2, {}}};
  sent.numbers = {3, 4};
  sent.last.id = 9;

  Everything read;
  // Lists are replaced, not added to or overwritten in part: three sevens must become 3 and 4.
  read.numbers = {7, 7, 7};
  // Goes through text and not just through a Json value, so the writing of numbers and the
  // escaping are tested as well.
  ASSERT_TRUE(Read(*Json::Parse(Write(sent).Text()), read));
  EXPECT_EQ(Write(read), Write(sent));
  EXPECT_EQ(std::tie(read.small, read.port, read.on, read.team, read.speed, read.exact, read.name),
            std::tie(sent.small, sent.port, sent.on, sent.team, sent.speed, sent.exact, sent.name));
  EXPECT_EQ(read.colour, sent.colour);
  EXPECT_LT(Angle(read.turn, sent.turn), 0.01f);
  // Must hold before drops[0] is touched, hence ASSERT.
  ASSERT_EQ(read.drops.size(), 2u);
  EXPECT_EQ(read.drops[0].place, Vec3(1, 2.5f, -3));
  EXPECT_THAT(read.numbers, ElementsAre(3, 4));
}

TEST(Fields, KeepWhatAMessageDoesNotBringOrGetsWrong) {
  Everything value;
  value.speed = 5;
  value.last = {1, {1, 1, 1}};
  // A number out of range, a word that is no bool, a list for a number, an object for a list and
  // null for an enum. Read reports failure but goes on, and each of these fields keeps its value.
  // A number in quotes, as in id, is taken.
  EXPECT_FALSE(Read(*Json::Parse(R"({"small":128,"port":-1,"on":"maybe","speed":[1],"numbers":{},"team":null,
                                     "name":"new","last":{"id":"2"},"unknown":1})"),
                    value));
  EXPECT_EQ(std::tie(value.small, value.port, value.on, value.speed, value.team),
            std::make_tuple(1, 2, false, 5.0f, Team::红));
  EXPECT_EQ(value.name, "new") << "the rest is read";
  EXPECT_EQ(value.last.id, 2);
  EXPECT_EQ(value.last.place, Vec3(1)) << "structs merge";
}

template <class T>
std::string Through(std::string_view text) {
  // Starts from a zeroed value and writes back what was read, so the result shows the normal form
  // of the text, or "refused".
  T value{};
  return FromText(TypeOf<T>(), &value, text) ? ToText(TypeOf<T>(), &value) : "refused";
}

TEST(Fields, AreWrittenAsText) {
  EXPECT_EQ(Through<Vec3>(" 1, 2.5 ,-3"), "1,2.5,-3");
  // One number fills all parts of a vector, yet two for a Vec3 are refused.
  EXPECT_EQ(Through<Vec2>("2"), "2,2");
  EXPECT_EQ(Through<Vec3>("1,2"), "refused");
  // A missing alpha means opaque, and the # is required.
  EXPECT_EQ(Through<Colour>("#ff8800"), "#ff8800ff");
  EXPECT_EQ(Through<Colour>("ff8800"), "refused");
  // Semicolons part the elements, since commas already part the numbers within one.
  EXPECT_EQ(Through<std::vector<Vec2>>("0,1; 2,3"), "0,1;2,3");
  EXPECT_EQ(Through<std::vector<int>>(""), "");
  // One below the range of int8_t. Text out of range is refused, not wrapped or clamped.
  EXPECT_EQ(Through<int8_t>("-129"), "refused");
  EXPECT_EQ(Through<uint32_t>("4294967295"), "4294967295");
  EXPECT_EQ(Through<bool>("1"), "true");
}

TEST(Fields, KnowWhatTheyPointAt) {
  const Type& type = TypeOf<Node>();
  // Compared by address, as a type has a single description.
  EXPECT_EQ(&type.Find("next")->type().element(), &type) << "a struct may hold its own kind";
  Node first, second;
  const Type& ref = type.Find("next")->type();
  EXPECT_TRUE(ref.point(&first.next, &second));
  EXPECT_EQ(first.next.Get(), &second);
  struct Stranger : Tracked {
  } stranger;
  // The type of the target is checked at run time. A refused one also clears the reference, which
  // pointed at second until now.
  EXPECT_FALSE(ref.point(&first.next, &stranger));
  EXPECT_FALSE(first.next);
  EXPECT_TRUE(TypeOf<Nothing>().fields.empty());
}

TEST(Names, CountOnFromTheLastNumber) {
  EXPECT_EQ(EnumName(Team::裁判), "裁判");
  EXPECT_EQ(EnumNamed<Team>("蓝"), Team::蓝);
  // A value without a name gives empty text, not an error.
  EXPECT_EQ(EnumName(static_cast<Team>(3)), "");
}

// Config rows are long; the macro has room for them.
struct Row {
  int c1, c2, c3, c4, c5, c6, c7, c8, c9, c10, c11, c12, c13, c14, c15, c16, c17, c18, c19, c20, c21, c22, c23, c24,
      c25, c26, c27, c28, c29, c30, c31, c32, c33, c34, c35, c36, c37, c38, c39, c40, c41, c42, c43, c44, c45, c46, c47,
      c48, c49, c50, c51, c52, c53, c54, c55, c56, c57, c58, c59, c60, c61, c62, c63, c64, c65, c66, c67, c68, c69, c70,
      c71, c72, c73, c74, c75, c76, c77, c78, c79, c80, c81, c82, c83, c84, c85, c86, c87, c88, c89, c90, c91, c92, c93,
      c94, c95, c96, c97, c98, c99, c100, c101, c102, c103, c104, c105, c106, c107, c108, c109, c110, c111, c112, c113,
      c114, c115, c116, c117, c118, c119, c120, c121, c122, c123, c124, c125, c126, c127, c128, c129, c130, c131, c132,
      c133, c134, c135, c136, c137, c138, c139, c140, c141, c142, c143, c144, c145, c146, c147, c148, c149, c150;
  // Has to follow the order of declaration, as the test below expects the last field to be c150,
  // behind 149 ints.
  FIELDS(c1, c2, c3, c4, c5, c6, c7, c8, c9, c10, c11, c12, c13, c14, c15, c16, c17, c18, c19, c20, c21, c22, c23, c24,
         c25, c26, c27, c28, c29, c30, c31, c32, c33, c34, c35, c36, c37, c38, c39, c40, c41, c42, c43, c44, c45, c46,
         c47, c48, c49, c50, c51, c52, c53, c54, c55, c56, c57, c58, c59, c60, c61, c62, c63, c64, c65, c66, c67, c68,
         c69, c70, c71, c72, c73, c74, c75, c76, c77, c78, c79, c80, c81, c82, c83, c84, c85, c86, c87, c88, c89, c90,
         c91, c92, c93, c94, c95, c96, c97, c98, c99, c100, c101, c102, c103, c104, c105, c106, c107, c108, c109, c110,
         c111, c112, c113, c114, c115, c116, c117, c118, c119, c120, c121, c122, c123, c124, c125, c126, c127, c128,
         c129, c130, c131, c132, c133, c134, c135, c136, c137, c138, c139, c140, c141, c142, c143, c144, c145, c146,
         c147, c148, c149, c150)
};

TEST(Fields, GoUpTo150) {
  const std::vector<Field>& fields = TypeOf<Row>().fields;
  // Stops the test here if the list is wrong, as back() must not be called on an empty one.
  ASSERT_EQ(fields.size(), 150u);
  EXPECT_EQ(fields.back().name, "c150");
  EXPECT_EQ(fields.back().offset, 149 * sizeof(int));
}

}  // namespace
