// Placeholder of an empty library until the first room moves in.
