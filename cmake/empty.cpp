// Gives a library that is linked from the objects of its folders a source of its own.
