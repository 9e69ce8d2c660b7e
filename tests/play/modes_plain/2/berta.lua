-- Berta joins Anna's room, and fights as Anna likes.
follow_rounds(4)
quit(0)
