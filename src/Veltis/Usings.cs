// One line for each feature folder. The tests and the gallery compile this file too.
