"""The modules under src/, from the ground up. Every other folder is a feature."""

ORDER = """engine/base engine/io engine/scene engine/draw engine/anim engine/ui engine/map
           net data rules model kit game start display city world""".split()


def is_feature(folder):
    return folder not in ORDER and folder not in ("engine", "main.cpp")
