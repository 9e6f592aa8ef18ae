// Part of every program that is built with the memory checks.

// Graphics drivers reach what they keep for good through variables of their own. While they stay loaded, the search for
// leaks sees that.
extern "C" int dlclose(void* /*library*/) {
    return 0;
}
// What they do leak is theirs. The list of the machine's fonts is kept for good, too, but by distances in place of
// addresses, which the search can't follow.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:_dri.so\nleak:libfontconfig.so";
}
