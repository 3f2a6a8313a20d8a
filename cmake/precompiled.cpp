// Holds the precompiled standard headers that all libraries share.
