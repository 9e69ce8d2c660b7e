// Bytes as flags, and the queue of flags.
#include <gtest/gtest.h>

#include "core/Debuger.h"
#include "fight/link/QueueData.h"
#include "fight/link/Queues.h"

namespace {

using Bools = std::vector<bool>;

// The first character becomes flag 0, and whatever isn't a '1' counts as false, so expected flags
// can be written as text in the order of the queue.
Bools Flags(std::string_view text) {
  Bools flags;
  for (const char flag : text) flags.push_back(flag == '1');
  return flags;
}

TEST(ArrayAction, KnowsWhichBitComesFirst) {
  const Bytes bytes{1, 0xA0};
  // Left means that the lowest bit comes first: 1 becomes 10000000. Right puts the highest first,
  // 00000001. BytesToBools also starts with the last byte, so 0xA0 leads.
  EXPECT_EQ(ArrayAction::BytesToLeftBools(bytes), Flags("1000000000000101"));
  EXPECT_EQ(ArrayAction::BytesToRightBools(bytes), Flags("0000000110100000"));
  EXPECT_EQ(ArrayAction::BytesToBools(bytes), Flags("1010000000000001"));
  EXPECT_EQ(ArrayAction::ByteToLeftBoolsString(1), "10000000");
  EXPECT_EQ(ArrayAction::LeftBoolsToBytes(ArrayAction::BytesToLeftBools(bytes)), bytes);
  EXPECT_EQ(ArrayAction::RightBoolsToBytes(ArrayAction::BytesToRightBools(bytes)), bytes);
  EXPECT_EQ(ArrayAction::ReverseBit(bytes), (Bytes{0x80, 5}));
  EXPECT_EQ(ArrayAction::ReverseArrAndBit(bytes), (Bytes{5, 0x80}));
  EXPECT_EQ(ArrayAction::BitConverterToRightBools(-2), ArrayAction::Reverse(ArrayAction::BitConverterToLeftBools(-2)));
  // -2 has a lowest bit of 0, which comes first here.
  EXPECT_FALSE(ArrayAction::BitConverterToLeftBools(-2)[0]);

  Bools number = Flags("0000000100000010");
  // Both give the low byte of 0x0102 first. DequeueShort22 leaves the flags alone, whereas
  // DequeueShort turns all 16 round in place; neither removes them.
  EXPECT_EQ(ArrayAction::DequeueShort22(number), (Bytes{2, 1}));
  EXPECT_EQ(number, Flags("0000000100000010"));
  EXPECT_EQ(ArrayAction::DequeueShort(number), (Bytes{2, 1}));
  EXPECT_EQ(number, Flags("0100000010000000"));
}

TEST(ArrayAction, PacksIntoTheCallersBytes) {
  const Bools flags = Flags("1010000011111111");
  Bytes bytes{7, 1, 0, 9};
  EXPECT_EQ(&ArrayAction::RightBoolsToBytes(flags, 0, 9, bytes, 1), &bytes);
  // Nine flags are rounded up to two bytes, so the second takes all eight of its flags. The bits
  // are added to what is there: 0xA0 and the old 1 make 0xA1. The 7 and the 9 stay.
  EXPECT_EQ(bytes, (Bytes{7, 0xA1, 0xFF, 9}));
  EXPECT_THROW(ArrayAction::RightBoolsToBytes(flags, 8, 17, bytes, 0), std::out_of_range);
  // Two bytes from index 3 would need an index 4, which four bytes don't have.
  EXPECT_THROW(ArrayAction::RightBoolsToBytes(flags, 0, 16, bytes, 3), std::out_of_range);
  EXPECT_THROW(ArrayAction::LeftBoolsToBytes(Flags("101")), std::out_of_range);
  EXPECT_EQ(ArrayAction::ToRightAlignByteArray(Flags("101")), Bytes{5});
  EXPECT_THROW(ArrayAction::DequeueRightAlignByte(Flags("101010101")), std::invalid_argument);
}

TEST(QueueData, GivesBackWhatWentIn) {
  QueueData queue;
  queue.Enqueue(true).Enqueue(uint8_t{200}).Enqueue(int16_t{-7}).Enqueue(-70000).Enqueue(int64_t{1} << 40).Enqueue(1.1);
  // A value with a known maximum takes just the bits that the maximum needs: 5 of 5 takes three,
  // and 1 and 0 of 1 take one each, together 10110.
  queue.Enqueue(std::vector<int16_t>{3, -3}).EnqueueForMax(5, 5).Enqueue(std::vector<int32_t>{1, 0}, 1);
  EXPECT_TRUE(queue.DequeueBit());
  EXPECT_EQ(queue.DequeueLeftAlignByte(), 200);
  EXPECT_EQ(queue.DequeueShort(), -7);
  EXPECT_EQ(queue.DequeueInt(), -70000);
  EXPECT_EQ(queue.DequeueLong(), int64_t{1} << 40);
  EXPECT_EQ(queue.DequeueDouble(), 1.1);
  EXPECT_EQ(queue.DequeueShortArray(2), (std::vector<int16_t>{3, -3}));
  EXPECT_EQ(queue.ToBoolArray(), Flags("10110"));
  EXPECT_EQ(queue.DequeueIntForMax(5), 5);
  // Nine are asked for, but the queue ends after two, and those are returned.
  EXPECT_EQ(queue.DequeueIntArrayForMax(9, 1), (std::vector<int32_t>{1, 0}));
  EXPECT_FALSE(queue.DequeueBit()) << "it is empty";
}

TEST(QueueData, EndsInTheMiddleOfANumber) {
  QueueData queue;
  queue.Enqueue(7).Enqueue(uint8_t{9});
  // The queue holds 32 + 8 flags. The second number gets the last eight and reads them as 9, not
  // as the top of a larger number; a third isn't made up.
  EXPECT_EQ(queue.DequeueIntArray(3), (std::vector<int32_t>{7, 9}));
  EXPECT_TRUE(queue.ToBoolArray().empty());
  EXPECT_EQ(queue.ReverseEnqueue({1}, 10).ToBoolArray(), Flags("0000000001"));
}

// Developers compare these lines with those of other programs.
TEST(QueueIn, ShowsOneOfEachKind) {
  // Compared as hex text, so a failure shows both rows in readable form.
  EXPECT_EQ(Hex(QueueIn::test().ToJavaReverseBitBytes()),
            Hex(Bytes{2, 0xC0, 0x40, 2,    0,    3,    0,    0,    0,    4,    0, 0, 0, 0, 0, 0,
                      0, 5,    0x3F, 0xF1, 0x99, 0x99, 0x99, 0x99, 0x99, 0x9A, 2, 2, 0, 3, 0, 3}));
  const std::string text = ArrayAction::test();
  EXPECT_TRUE(text.starts_with(std::string(60, '-') + "\n\n" + std::string(26, ' ') + "1 = 10000000 \n\n")) << text;
  EXPECT_TRUE(Contains(text, "  BytesToLeftBools({1,2,3}) = 10000000 01000000 11000000 \n")) << text;
}

}  // namespace
