import '../index_v4/index.ts'
