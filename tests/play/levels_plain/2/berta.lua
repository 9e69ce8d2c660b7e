-- Berta joins Anna's room, and fights as Anna likes.
follow_rounds(2)
quit(0)
