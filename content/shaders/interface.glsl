#include common/interface

void main() { color = painted(); }
